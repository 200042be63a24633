using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Foundation;

namespace Desktop.Start;

/// <summary>
/// Sees to it that the game ends soon after it was asked to. The main thread may be stuck in a call of the system, such as one that
/// waits for a display server or a driver that hangs. Then another thread saves the game and ends the program.
/// </summary>
static partial class SureEnd
{
    /// <summary>For the frame that is running, and again for the rest of the end.</summary>
    const int SecondsOfPatience = 5;

    /// <summary>A slow disk must not cost the last minutes of play. One that hangs must not hold the game for ever.</summary>
    static readonly TimeSpan s_longestSave = TimeSpan.FromMinutes(1);

    /// <param name="hasEnded">Set once all that the game has opened is closed.</param>
    public static void Watch(ManualResetEventSlim hasEnded) =>
        new Thread(() => SeeToIt(hasEnded)) { IsBackground = true, Name = nameof(SureEnd) }.Start();

    static void SeeToIt(ManualResetEventSlim hasEnded)
    {
        App.AwaitQuit();
        if (IsSoon(static () => !App.IsPlaying) && IsSoon(() => hasEnded.IsSet)) return;
        Log.Warning("The system doesn't answer. The game ends without it.");
        Task.Run(App.Save).Wait(s_longestSave);

        // An orderly exit would take down the drivers' libraries while the main thread may still be in them, and crash or wait for it.
        if (!OperatingSystem.IsWindows()) ExitAtOnce(0);
        Process.GetCurrentProcess().Kill();
    }

    /// <summary>
    /// Counts short waits instead of looking at a clock, which also runs while the computer sleeps or a debugger holds the game.
    /// </summary>
    static bool IsSoon(Func<bool> condition)
    {
        const int Milliseconds = 20;
        for (int waits = SecondsOfPatience * 1000 / Milliseconds; waits > 0 && !condition(); waits--) Thread.Sleep(Milliseconds);
        return condition();
    }

    [LibraryImport("libc", EntryPoint = "_exit")]
    private static partial void ExitAtOnce(int code);
}
