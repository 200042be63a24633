namespace Foundation;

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
