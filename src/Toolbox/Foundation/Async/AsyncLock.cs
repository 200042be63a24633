using System.Runtime.CompilerServices;

namespace Foundation.Async;

/// <summary>
/// An asynchronous, re-entrant mutex. The async flow that holds it, and the methods that flow starts, acquire it again at once;
/// others queue. Await <see cref="LockAsync"/> and dispose of the result to release it. Acquisitions are logged.
/// </summary>
public sealed class AsyncLock : IDisposable, ILogTag
{
    static int s_lastOwner;

    readonly List<Waiter> m_queue = [];
    readonly List<Grant> m_grants = [];
    readonly AsyncFlowValue<int> m_ownerInFlow;
    readonly ILogger m_logger;

    /// <summary>
    /// The token that the holding flow carries. It is new for each acquisition, so a stale flow can't appear to hold the lock.
    /// </summary>
    int m_owner;
    int m_lastGrant;
    bool m_disposed;

    public AsyncLock(string name)
    {
        Name = name;
        m_ownerInFlow = new AsyncFlowValue<int>($"{LogTag}.{++s_lastOwner}");
        m_logger = Log.GetLogger(this);
    }

    public string Name { get; }

    public string LogTag => "AsyncLock-" + Name;

    public bool IsLocked => m_grants.Count > 0;

    bool IsOwnedByCurrentFlow => m_ownerInFlow.HasValue && m_ownerInFlow.Value == m_owner;

    /// <summary>Whether <see cref="LockAsync"/> would succeed at once.</summary>
    public bool CanLock(object locker)
    {
        ArgumentNullException.ThrowIfNull(locker);
        ObjectDisposedException.ThrowIf(m_disposed, this);
        if (!IsLocked || IsOwnedByCurrentFlow) return true;
        m_logger.Log($"CanLock returned false. Locker: {locker}, Lockers: {Join(m_grants)}");
        return false;
    }

    /// <param name="locker">Who asks, for the log; it can wait only once at a time.</param>
    public Promise<AsyncLockReleaser> LockAsync(
        object locker, CancellationToken ct = default, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0)
    {
        ArgumentNullException.ThrowIfNull(locker);
        ObjectDisposedException.ThrowIf(m_disposed, this);
        ct.ThrowIfCancellationRequested();
        string caller = $"{Path.GetFileName(file)}:{line}";
        if (!IsLocked) m_ownerInFlow.Value = m_owner = ++s_lastOwner;
        if (IsOwnedByCurrentFlow) return Enter(locker, caller);

        m_queue.RemoveAll(static w => w.Promise.Untyped.IsCompleted);
        if (m_queue.Exists(w => w.Locker.Equals(locker)))
            throw new InvalidOperationException(
                m_logger.Format("Locker already in queue. Locker: {0}, Queue: {1}, Caller: {2}", locker, Join(m_queue), caller));
        var promise = Promise<AsyncLockReleaser>.Create(ct);
        m_queue.Add(new Waiter(locker, caller, promise));
        m_logger.Log($"Locker {locker} waiting to lock. CurrentLocker: {m_grants[0]}, Queue: {m_queue.Count}, Caller: {caller}");
        return promise;
    }

    /// <summary>Fails all waiters; the current holder keeps the lock.</summary>
    /// <returns>How many there were.</returns>
    public int RejectAll()
    {
        ObjectDisposedException.ThrowIf(m_disposed, this);
        if (m_queue.Count > 0) m_logger.Log($"Rejecting all waiters. Count: {m_queue.Count}");
        return FailAll(new OperationCanceledException(m_logger.Format("Lock rejected all.")));
    }

    public void Dispose()
    {
        m_disposed = true;
        FailAll(new ObjectDisposedException(m_logger.Format("Lock is disposed.")));
    }

    internal void Release(int id)
    {
        int index = m_grants.FindIndex(g => g.Id == id);
        if (index < 0)
            throw new InvalidOperationException(m_logger.Format("Locker not found. Id: {0}, Lockers: {1}", id, Join(m_grants)));
        var released = m_grants[index];
        m_grants.RemoveAt(index);
        m_logger.Log($"Released by {released.Locker}. Queue: {m_queue.Count}, Caller: {released.Caller}");
        if (!IsLocked) m_owner = 0;
        while (!IsLocked && m_queue.Count > 0)
        {
            var next = m_queue[0];
            m_queue.RemoveAt(0);
            // A caller that doesn't await the lock would never release it.
            if (next.Promise.Untyped.IsAwaited) HandOver(next);
            else next.Promise.Fail(new InvalidOperationException(
                m_logger.Format("Not awaited in time. Locker: {0}", next.Locker)));
        }
    }

    static string Join<T>(List<T> entries) => string.Join(", ", entries);

    AsyncLockReleaser Enter(object locker, string caller)
    {
        m_grants.Add(new Grant(locker, ++m_lastGrant, m_grants.Count + 1, caller));
        m_logger.Log(m_grants.Count == 1
            ? $"Locked by {locker}. Queue: {m_queue.Count}, Caller: {caller}"
            : $"Lock reentrancy granted. Locker: {locker}, Depth: {m_grants.Count}, Caller: {caller}");
        return new AsyncLockReleaser(this, m_lastGrant);
    }

    /// <summary>The lock is never free in between, so that nobody can jump the queue.</summary>
    void HandOver(Waiter waiter)
    {
        m_owner = ++s_lastOwner;
        using (waiter.Promise.Untyped.SwitchToAwaiterContext()) m_ownerInFlow.Value = m_owner;
        waiter.Promise.Resolve(Enter(waiter.Locker, waiter.Caller));
    }

    int FailAll(Exception exception)
    {
        var waiters = m_queue.ToArray();
        m_queue.Clear();
        foreach (var waiter in waiters) waiter.Promise.Fail(exception);
        return waiters.Length;
    }

    readonly record struct Grant(object Locker, int Id, int Depth, string Caller)
    {
        public override string ToString() => $"Locker{{{Locker} ({Id}), Depth: {Depth}, Caller: {Caller}}}";
    }

    readonly record struct Waiter(object Locker, string Caller, Promise<AsyncLockReleaser> Promise)
    {
        public override string ToString() => $"WaitingLocker{{{Locker}, Caller: {Caller}}}";
    }
}
