using Foundation.Unmanaged;

namespace Bench;

static partial class CoreBench
{
    const int Items = 1000;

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
}
