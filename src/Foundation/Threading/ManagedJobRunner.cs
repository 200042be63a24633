namespace Foundation;

/// <summary>The worker threads of the process, for work that must leave the main thread but not crowd the thread pool.</summary>
public static class ManagedJobRunner
{
    /// <summary>Number of the queue for disk work.</summary>
    public const int IO = 1;

    const int Capacity = 64;

    static readonly Lock s_lock = new();

    static ManagedJobQueue[] s_queues =
    [
        new(Capacity, ThreadPriority.BelowNormal, "ManagedJobQueue-Default"),
        new(Capacity, ThreadPriority.Lowest, "ManagedJobQueue-IO"),
    ];

    /// <summary>No job runs or waits in any queue.</summary>
    public static bool IsIdle => Array.TrueForAll(s_queues, static queue => queue.IsIdle);

    /// <summary>Adds a queue, whose number is the count of those before it.</summary>
    public static ManagedJobQueue CreateQueue(int capacity, ThreadPriority priority, string name)
    {
        var queue = new ManagedJobQueue(capacity, priority, name);
        lock (s_lock) s_queues = [.. s_queues, queue];
        return queue;
    }

    /// <summary>Without a queue of that number the job never runs, and its handle counts as completed.</summary>
    public static ManagedJobHandle Run(Action job, int threadId = 0)
    {
        var queues = s_queues;
        return (uint)threadId < (uint)queues.Length ? queues[threadId].Run(job) : default;
    }
}
