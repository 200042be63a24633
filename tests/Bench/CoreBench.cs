using System.Diagnostics;
using System.Globalization;
using Engine.Loop;
using Foundation;
using Foundation.Promises;
using Foundation.Promises.Extensions;
using Foundation.Unmanaged;

namespace Bench;

/// <summary>What the framework's everyday calls cost, each compared with the plain .NET way.</summary>
static class CoreBench
{
    const int Calls = 1000, Items = 1000;

    static readonly Dictionary<string, int> s_dictionary = new() { ["coins"] = 5 };
    static int s_heard, s_sum;

    public static void Run()
    {
        Promises();
        Events();
        Storage();
        Native();
    }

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

    /// <summary>One event with ten listeners, compared with a C# event.</summary>
    static void Events()
    {
        var manager = new EventManager();
        Action<Tick>? plain = null;
        for (int i = 0; i < 10; i++)
        {
            manager.AddListener(new EventListener<Tick>(static (ref Tick tick) => s_heard += tick.Value));
            plain += static tick => s_heard += tick.Value;
        }

        Compare("event with ten listeners", Send, Raise, "a C# event");

        void Send()
        {
            for (int i = 0; i < Calls; i++) manager.SendEvent(new Tick { Value = i });
        }

        void Raise()
        {
            for (int i = 0; i < Calls; i++) plain!(new Tick { Value = i });
        }
    }

    /// <summary>
    /// A typed setting read, one written and saved later, and a variable, each compared with a dictionary of integers.
    /// </summary>
    public static void Storage()
    {
        MainThread.Claim();
        App.DataFolder = Directory.CreateTempSubdirectory("toys-bench-").FullName;
        Config.Set("coins", 5);
        var coins = new IntVariable { Name = "coins", IsPersistent = true };
        Variable.Initialize([coins]);

        Compare("setting read", ReadSettings, ReadDictionary, "a dictionary");
        Compare("variable read", () => ReadVariable(coins), ReadDictionary, "a dictionary");
        Compare("saved key written", WriteSettings, WriteDictionary, "a dictionary");
        Directory.Delete(App.DataFolder, recursive: true);
    }

    static void ReadSettings()
    {
        for (int i = 0; i < Calls; i++) s_sum += Config.Get<int>("coins");
    }

    static void ReadVariable(IntVariable coins)
    {
        for (int i = 0; i < Calls; i++) s_sum += coins.Value;
    }

    static void ReadDictionary()
    {
        for (int i = 0; i < Calls; i++) s_sum += s_dictionary["coins"];
    }

    static void WriteSettings()
    {
        for (int i = 0; i < Calls; i++) Config.Set("coins", i);
    }

    static void WriteDictionary()
    {
        for (int i = 0; i < Calls; i++) s_dictionary["coins"] = i;
    }

    /// <summary>Native memory and its containers, each compared with the managed equivalent.</summary>
    public static void Native()
    {
        var list = new List<int>(Enumerable.Range(0, Items));
        var nativeList = new UnsafeList<int>(list.ToArray(), Allocator.Persistent);
        var sharedList = new UList<int>(list.ToArray(), Allocator.Persistent);
        Compare("unsafe list read", () => Sum(nativeList), () => Sum(list), "a list");
        Compare("shared list read", () => Sum(sharedList), () => Sum(list), "a list");

        var set = new HashSet<int>(Items);
        var nativeSet = new UnsafeHashSet<int, IntComparer>(Items, Allocator.Persistent);
        Compare("hash set changed", () => Change(ref nativeSet), () => Change(set), "a hash set");
        Compare("64 bytes allocated", AllocateNative, AllocateManaged, "an array");
        nativeList.Dispose();
        sharedList.Dispose();
        nativeSet.Dispose();
    }

    static void Sum(in UnsafeList<int> list)
    {
        for (int i = 0; i < Calls; i++) s_sum += list[i % Items];
    }

    static void Sum(UList<int> list)
    {
        for (int i = 0; i < Calls; i++) s_sum += list[i % Items];
    }

    static void Sum(List<int> list)
    {
        for (int i = 0; i < Calls; i++) s_sum += list[i % Items];
    }

    static void Change(ref UnsafeHashSet<int, IntComparer> set)
    {
        for (int i = 0; i < Calls; i++)
        {
            if (!set.Add(i % Items)) set.Remove(i % Items);
        }
    }

    static void Change(HashSet<int> set)
    {
        for (int i = 0; i < Calls; i++)
        {
            if (!set.Add(i % Items)) set.Remove(i % Items);
        }
    }

    static void AllocateNative()
    {
        for (int i = 0; i < Calls; i++) UnmanagedMemory.Free(UnmanagedMemory.Allocate(Allocator.Persistent, 64, 8));
    }

    static void AllocateManaged()
    {
        for (int i = 0; i < Calls; i++) s_sum += new byte[64 + (i & 1)].Length;
    }

    struct Tick : IEvent
    {
        public int Value;

        public bool IsConsumed { get; set; }
    }
}
