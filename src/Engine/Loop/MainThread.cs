using Engine.Logging;

namespace Engine.Loop;

/// <summary>The thread that owns all game state. Other threads post work to it, which runs once a frame, in order.</summary>
public static class MainThread
{
    static readonly Lock s_lock = new();
    static Context s_context = new();
    static List<(SendOrPostCallback Work, object? State)> s_queued = [];
    static List<(SendOrPostCallback Work, object? State)> s_running = [];
    static Thread? s_thread;

    /// <summary>Awaited tasks of the main thread resume through it.</summary>
    public static SynchronizationContext SynchronizationContext => s_context;

    public static bool IsCurrent => Thread.CurrentThread == s_thread;

    /// <summary>Makes the calling thread the main one.</summary>
    public static void Claim()
    {
        s_thread = Thread.CurrentThread;
        SynchronizationContext.SetSynchronizationContext(s_context);
    }

    public static void Post(Action work) => s_context.Post(static state => ((Action)state!)(), work);

    /// <summary>Pending continuations are dropped, as if the process had ended.</summary>
    internal static void Reset()
    {
        bool isClaimed = SynchronizationContext.Current is Context;
        lock (s_lock)
        {
            s_queued.Clear();
            s_context = new Context();
        }

        if (isClaimed) SynchronizationContext.SetSynchronizationContext(s_context);
    }

    /// <summary>Runs what was queued when the call began: work that posts itself again must not hold up the frame.</summary>
    internal static void RunPostedWork()
    {
        lock (s_lock)
        {
            if (s_queued.Count == 0) return;
            (s_queued, s_running) = (s_running, s_queued);
        }

        foreach (var (work, state) in s_running)
        {
            try { work(state); }
            catch (Exception e) { EngineLog.Exception(e); }
        }

        s_running.Clear();
    }

    sealed class Context : SynchronizationContext
    {
        public override void Post(SendOrPostCallback work, object? state)
        {
            lock (s_lock)
            {
                if (this == s_context) s_queued.Add((work, state));
            }
        }

        public override void Send(SendOrPostCallback work, object? state)
        {
            if (IsCurrent)
            {
                work(state);
                return;
            }

            using var done = new ManualResetEventSlim();
            Post(s =>
            {
                try { work(s); }
                finally { done.Set(); }
            }, state);
            done.Wait();
        }

        public override SynchronizationContext CreateCopy() => this;
    }
}
