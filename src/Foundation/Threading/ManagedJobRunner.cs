namespace Foundation;

/// <summary>The worker threads of the process, for work that must leave the main thread but not crowd the thread pool.</summary>
public static class ManagedJobRunner
{
    /// <summary>Number of the queue for disk work.</summary>
    public const int IO = 1;

    const int Capacity = 64;

    static readonly ManagedJobQueue[] s_queues =
    [
        new(Capacity, ThreadPriority.BelowNormal, "ManagedJobQueue-Default"),
        new(Capacity, ThreadPriority.Lowest, "ManagedJobQueue-IO"),
    ];

    /// <summary>Without a queue of that number the job never runs, and its handle counts as completed.</summary>
    public static ManagedJobHandle Run(Action job, int threadId = 0) =>
        (uint)threadId < (uint)s_queues.Length ? s_queues[threadId].Run(job) : default;
}
