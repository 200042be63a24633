using System.Collections.Concurrent;

namespace Foundation;

/// <summary>
/// Posts work from any thread to the main thread, which owns all game state. The work runs in the order of posting.
/// </summary>
public static class ThreadUtility
{
    /// <summary>Known once the services have been created.</summary>
    public static int? MainThreadId { get; internal set; }

    public static bool ApplicationQuitting => Service.AppIsQuitting;

    internal static ConcurrentQueue<Action> ActionQueue { get; } = new();

    /// <summary>What comes after the game has begun to quit is dropped.</summary>
    public static void RunOnMainThread(Action callback)
    {
        if (!ApplicationQuitting) ActionQueue.Enqueue(callback);
    }
}
