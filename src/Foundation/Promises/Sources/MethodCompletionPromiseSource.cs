using System.Text;
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>The promises of all asynchronous methods that are waiting for something.</summary>
public sealed class MethodCompletionPromiseSource : PromiseSource<MethodCompletionPromiseSource.State>
{
    /// <summary>A method that has been running for this many seconds is listed by name.</summary>
    const float LongRunningMethodThreshold = 15;

    public readonly record struct State(float StartTime);

    public override void GetSummary(StringBuilder text)
    {
        base.GetSummary(text);
        foreach (var handle in GetNonCompletedEntries())
        {
            var elapsed = TimeUtility.UnscaledTime - GetState(handle).StartTime;
            if (elapsed >= LongRunningMethodThreshold) text.Append($"Long running: {elapsed:0.00}s --{GetDebugInfo(handle)}\n");
        }
    }

    internal PromiseHandle AllocateMethod(string name)
    {
        var handle = AllocatePromise(new State(TimeUtility.UnscaledTime)).Handle;
        SetDebugInfo(handle, name);
        return handle;
    }

    internal void Succeed(PromiseHandle handle)
    {
        if (GetAwaiterCount(handle) > 0) CompletePromise(handle);
        else DeletePromise(handle);
    }

    internal void Succeed<T>(PromiseHandle handle, T result)
    {
        var holders = GetAwaiterCount(handle);
        if (holders > 0) PromiseResult<T>.Add(new Promise(this, handle), result, holders);
        Succeed(handle);
    }

    /// <summary>All awaiters get one exception, which names the method; a failure that nobody awaits is logged.</summary>
    internal void FailMethod(PromiseHandle handle, string name, Exception exception)
    {
        if (GetAwaiterCount(handle) == 0)
            LogUnobserved(IsValid(handle) ? "Non-awaited promise" : "Prematurely terminated promise", name, exception);
        FailPromise(handle, Describe("Promise", name, exception));
    }

    internal static void LogUnobserved(string what, string name, Exception exception) =>
        Log.Exception(Describe(what, name, exception));

    static AggregateException Describe(string what, string name, Exception exception) =>
        new($"{what} ({name}) failed with exception.", exception);
}
