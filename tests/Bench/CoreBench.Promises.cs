using System.Diagnostics;
using System.Globalization;
using Engine.Loop;
using Foundation.Promises;
using Foundation.Promises.Extensions;

namespace Bench;

static partial class CoreBench
{
    const int Calls = 1000;

    /// <summary>An awaited method that ends at once, and one that first waits for its callee to be resumed.</summary>
    public static void Promises()
    {
        MainThread.Claim();
        Compare("promise method", static () => Drive(PromiseLoop()), static () => Drive(ValueTaskLoop()));
        Compare("promise method that waits", WaitingPromises, WaitingValueTasks);
    }

    static void Drive(Promise promise) => Debug.Assert(promise.HasLocalResult);

    static void Drive(ValueTask task) => Debug.Assert(task.IsCompleted);

    static async Promise PromiseLoop()
    {
        for (var i = 0; i < Calls; i++) await AddPromise(i, i);
    }

    static async Promise<int> AddPromise(int a, int b)
    {
        await Promise.Resolved();
        return a + b;
    }

    static async ValueTask ValueTaskLoop()
    {
        for (var i = 0; i < Calls; i++) await AddValueTask(i, i);
    }

    static async ValueTask<int> AddValueTask(int a, int b)
    {
        await ValueTask.CompletedTask;
        return a + b;
    }

    static void WaitingPromises()
    {
        for (var i = 0; i < Calls; i++)
        {
            var signal = Promise.Create();
            OuterPromise(signal).Forget();
            signal.Resolve();
        }
    }

    static async Promise OuterPromise(Promise signal) => await InnerPromise(signal);

    static async Promise<int> InnerPromise(Promise signal)
    {
        await signal;
        return 1;
    }

    static void WaitingValueTasks()
    {
        for (var i = 0; i < Calls; i++)
        {
            var signal = new TaskCompletionSource();
            _ = OuterValueTask(signal.Task);
            signal.SetResult();
        }
    }

    static async ValueTask OuterValueTask(Task signal) => await InnerValueTask(signal);

    static async ValueTask<int> InnerValueTask(Task signal)
    {
        await signal.ConfigureAwait(false);
        return 1;
    }

    /// <summary>Prints what one of the calls costs, and the ratio to the other way.</summary>
    static void Compare(string name, Action ours, Action plain, string plainName = "ValueTask")
    {
        var (ourTime, ourBytes) = Measure(ours);
        var (plainTime, plainBytes) = Measure(plain);
        Print($"{name}: {ourTime:0} ns, {ourBytes:0} bytes");
        Print($"{name}, of {plainName}: {ourTime / plainTime:0.00} of {plainTime:0} ns, {plainBytes:0} bytes");
    }

    static void Print(FormattableString line) => Console.WriteLine(line.ToString(CultureInfo.InvariantCulture));

    static (double Nanoseconds, double Bytes) Measure(Action calls)
    {
        // Tiered compilation optimises in several steps, and only between calls.
        for (var i = 0; i < 500; i++)
        {
            calls();
            if (i % 50 == 0) Thread.Sleep(100);
        }
        var best = double.MaxValue;
        var bytes = long.MaxValue;
        for (var i = 0; i < 500; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            calls();
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalNanoseconds);
            bytes = Math.Min(bytes, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return (best / Calls, (double)bytes / Calls);
    }
}
