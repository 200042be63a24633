namespace Tests.Shared;

/// <summary>For tests of code that must not allocate.</summary>
static class Allocations
{
    /// <summary>The bytes that the action allocates on this thread.</summary>
    public static long Of(Action action)
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        action();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    /// <summary>The same for a second call, after the first has filled the caches.</summary>
    public static long OfRepeating(Action action)
    {
        action();
        return Of(action);
    }
}
