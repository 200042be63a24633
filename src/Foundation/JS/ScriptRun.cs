using System.Collections.Concurrent;
using System.Runtime.ExceptionServices;
using Engine.Loop;

namespace Foundation.JS;

/// <summary>
/// Runs a script on a thread of its own while the caller waits, so that no script can hold up the game: the interpreter checks its
/// limits between steps, and a single step can be made to take for ever. A script that is given up may run on for a while in the
/// background, where it reaches nothing of the game any more.
/// </summary>
sealed class ScriptRun
{
    /// <summary>
    /// Room for the deepest structure that fits into a script's memory: not every built-in notices when the stack ends, and that
    /// would end the game. Only what is used of it is really taken.
    /// </summary>
    const int StackBytes = 64 << 20;

    [ThreadStatic] static ScriptRun? t_current;

    /// <summary>What the script asks of the game; the waiting caller does it.</summary>
    readonly BlockingCollection<Action> m_requests = [];

    readonly CancellationToken m_deadline;

    ScriptRun(CancellationToken deadline) => m_deadline = deadline;

    public static T Run<T>(Func<T> work, TimeSpan longest)
    {
        if (t_current != null) return work();
        using var deadline = new CancellationTokenSource(longest, Time.Provider);
        var run = new ScriptRun(deadline.Token);
        var (result, failure) = (default(T)!, (ExceptionDispatchInfo?)null);
        new Thread(Work, StackBytes) { IsBackground = true, Name = "Script" }.Start();
        try
        {
            foreach (var request in run.m_requests.GetConsumingEnumerable(deadline.Token)) request();
        }
        catch (OperationCanceledException) when (deadline.IsCancellationRequested)
        {
            throw new TimeoutException($"The script ran longer than {longest}.");
        }

        failure?.Throw();
        return result;

        void Work()
        {
            t_current = run;
            try { result = work(); }
            catch (Exception exception) { failure = ExceptionDispatchInfo.Capture(exception); }
            run.m_requests.CompleteAdding();
        }
    }

    /// <summary>Called by functions that scripts can use, for everything that belongs to the game's main thread.</summary>
    public static T OnCaller<T>(Func<T> request)
    {
        if (t_current is not { } run) return request();
        var answer = new TaskCompletionSource<T>();
        run.m_requests.Add(() =>
        {
            try { answer.SetResult(request()); }
            catch (Exception exception) { answer.SetException(exception); }
        }, run.m_deadline);
        return answer.Task.WaitAsync(run.m_deadline).GetAwaiter().GetResult();
    }
}
