namespace Foundation.Async;

/// <summary>A hold on an <see cref="AsyncLock"/>; dispose of it once, at the end of the section.</summary>
public readonly struct AsyncLockReleaser : IDisposable
{
    readonly AsyncLock? m_lock;
    readonly int m_id;

    internal AsyncLockReleaser(AsyncLock owner, int id) => (m_lock, m_id) = (owner, id);

    public void Dispose()
    {
        if (m_lock == null) throw new InvalidOperationException("AsyncLockReleaser was never initialized.");
        m_lock.Release(m_id);
    }
}
