using System.Diagnostics;
using Foundation;

namespace Driver;

/// <summary>
/// Tracks the game's work on other threads. The driver waits for it between frames, so that it takes the same game time on a busy
/// machine as on an idle one.
/// </summary>
sealed class BackgroundWork
{
    static readonly TimeSpan s_patience = TimeSpan.FromMinutes(3);

    readonly List<Func<bool>> m_sources = [IsThreadPoolBusy, () => !ManagedJobRunner.IsIdle];

    /// <summary>For work that occupies no thread of the game while it lasts, such as a request to a local server.</summary>
    public void Add(Func<bool> isBusy) => m_sources.Add(isBusy);

    /// <param name="isAlsoBusy">An additional busy check, for this call only.</param>
    public void Finish(Func<bool>? isAlsoBusy = null)
    {
        long start = Stopwatch.GetTimestamp();
        for (var wait = new SpinWait(); isAlsoBusy?.Invoke() == true || IsBusy(); wait.SpinOnce())
        {
            if (Stopwatch.GetElapsedTime(start) > s_patience)
                throw new ScriptException($"another thread is still at work after {s_patience.TotalSeconds} seconds.");
        }
    }

    /// <summary>The pool once more at the end: an answer that has come meanwhile is still on its way to the main thread.</summary>
    bool IsBusy() => m_sources.Exists(static isBusy => isBusy()) || IsThreadPoolBusy();

    static bool IsThreadPoolBusy()
    {
        // In this order: a work item leaves the queue only when its worker counts as busy.
        if (ThreadPool.PendingWorkItemCount > 0) return true;
        ThreadPool.GetMaxThreads(out int workers, out _);
        ThreadPool.GetAvailableThreads(out int idleWorkers, out _);
        return idleWorkers < workers;
    }
}
