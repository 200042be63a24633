using System.Runtime.ExceptionServices;

namespace Foundation;

/// <summary>
/// One worker thread that runs jobs one after another in the order they came. Its capacity is fixed, and enqueuing a job
/// allocates nothing beyond the caller's callback.
/// </summary>
public sealed class ManagedJobQueue
{
    const int LeastCapacity = 8;

    readonly JobSlot[] m_slots;
    readonly Stack<int> m_freeSlots;
    readonly Queue<int> m_pending;

    public ManagedJobQueue(int capacity, ThreadPriority priority, string name = "ManagedWorkQueueWorker")
    {
        capacity = Math.Max(capacity, LeastCapacity);
        m_slots = new JobSlot[capacity];
        m_freeSlots = new Stack<int>(Enumerable.Range(0, capacity));
        m_pending = new Queue<int>(capacity);
        new Thread(RunJobs) { IsBackground = true, Priority = priority, Name = name }.Start();
    }

    /// <summary>No job runs or waits.</summary>
    public bool IsIdle
    {
        get
        {
            lock (m_slots) return m_freeSlots.Count == m_slots.Length;
        }
    }

    public ManagedJobHandle Run(Action job)
    {
        lock (m_slots)
        {
            if (!m_freeSlots.TryPop(out int index))
                throw new InvalidOperationException("Capacity exhausted. Increase capacity or reduce outstanding jobs.");

            ref var slot = ref m_slots[index];
            slot.Version++;
            slot.Job = job;
            slot.Exception = null;
            m_pending.Enqueue(index);
            Monitor.PulseAll(m_slots);
            return new ManagedJobHandle(this, index, slot.Version);
        }
    }

    internal bool IsCompleted(int slotIndex, int version)
    {
        lock (m_slots) return !IsOutstanding(slotIndex, version);
    }

    internal void Complete(int slotIndex, int version)
    {
        lock (m_slots)
        {
            while (IsOutstanding(slotIndex, version)) Monitor.Wait(m_slots);
            // A slot that has been reused no longer holds this job's outcome.
            if (m_slots[slotIndex].Version == version && m_slots[slotIndex].Exception is { } exception)
                ExceptionDispatchInfo.Throw(exception);
        }
    }

    bool IsOutstanding(int slotIndex, int version) => m_slots[slotIndex].Version == version && m_slots[slotIndex].Job != null;

    void RunJobs()
    {
        while (true)
        {
            int index = WaitForJob();
            Exception? failure = null;
            try
            {
                m_slots[index].Job!();
            }
            catch (Exception exception)
            {
                failure = exception;
            }
            lock (m_slots)
            {
                m_slots[index].Exception = failure;
                m_slots[index].Job = null;
                m_freeSlots.Push(index);
                Monitor.PulseAll(m_slots);
            }
        }
    }

    int WaitForJob()
    {
        lock (m_slots)
        {
            while (m_pending.Count == 0) Monitor.Wait(m_slots);
            return m_pending.Dequeue();
        }
    }

    /// <summary>Occupied from a job's submission to its end; the version tells successive jobs in the slot apart.</summary>
    struct JobSlot
    {
        public int Version;
        public Action? Job;
        public Exception? Exception;
    }
}

/// <summary>A job handed to a <see cref="ManagedJobQueue"/>. The default handle counts as completed.</summary>
public readonly struct ManagedJobHandle
{
    readonly ManagedJobQueue? m_queue;
    readonly int m_slotIndex;
    readonly int m_version;

    internal ManagedJobHandle(ManagedJobQueue queue, int slotIndex, int version)
    {
        m_queue = queue;
        m_slotIndex = slotIndex;
        m_version = version;
    }

    /// <summary>True once the job has ended, successfully or not.</summary>
    public bool IsCompleted => m_queue == null || m_queue.IsCompleted(m_slotIndex, m_version);

    /// <summary>Blocks until the job has ended and throws what it threw. Never call it from a job of the same queue.</summary>
    public void Complete() => m_queue?.Complete(m_slotIndex, m_version);
}
