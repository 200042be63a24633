namespace Foundation.Async;

/// <summary>
/// A gate similar to a reader-writer lock. Users enter and exit without waiting. A locker waits until no user is inside, and
/// until it unlocks, new users are refused. Several lockers can hold the gate at once.
/// </summary>
public sealed class AsyncPipeline : IAsyncPipeline, ILogTag
{
    readonly List<object> m_users = [];
    readonly List<object> m_lockers = [];
    readonly List<(object Locker, Promise<PipelineUnlocker> Promise)> m_lockerQueue = [];
    readonly ILogger m_logger;

    public AsyncPipeline(string name)
    {
        Name = name;
        m_logger = Log.GetLogger(this);
    }

    public string Name { get; }

    public string LogTag => "AsyncPipeline-" + Name;

    /// <summary>No user is inside.</summary>
    public bool IsFree => m_users.Count == 0;

    /// <summary>Lockers that still wait don't count.</summary>
    public bool IsLocked => m_lockers.Count > 0;

    /// <summary>Dispose of what it returns to leave.</summary>
    public PipelineExiter Enter(object user)
    {
        ArgumentNullException.ThrowIfNull(user);
        if (IsLocked)
            throw new InvalidOperationException($"AsyncPipeline {Name} is locked. User: {user}. Lockers: {Join(m_lockers)}");
        if (m_users.Contains(user))
            throw new InvalidOperationException($"AsyncPipeline {Name} user already entered. User: {user}");
        m_users.Add(user);
        m_logger.Log($"User {user} entered pipeline. Users: {Join(m_users)}");
        return new PipelineExiter(this, user);
    }

    /// <summary>Dispose of what it returns to open the gate again.</summary>
    public Promise<PipelineUnlocker> LockAsync(object locker)
    {
        ArgumentNullException.ThrowIfNull(locker);
        if (IsFree) return Lock(locker);
        var promise = Promise<PipelineUnlocker>.Create();
        m_lockerQueue.Add((locker, promise));
        m_logger.Log($"Locker {locker} waiting to lock. Lockers: {Join(m_lockers)}, Users: {Join(m_users)}");
        return promise;
    }

    public void Exit(object user)
    {
        if (!m_users.Remove(user))
            throw new InvalidOperationException($"AsyncPipeline {Name} - user not found. User: {user}. Users: {Join(m_users)}");
        m_logger.Log($"User {user} exited pipeline. Users: {Join(m_users)}");
        if (!IsFree) return;
        var waiting = m_lockerQueue.ToArray();
        m_lockerQueue.Clear();
        foreach (var (locker, promise) in waiting)
        {
            // A caller that doesn't await the gate would never open it.
            if (promise.Untyped.IsAwaited) promise.Resolve(Lock(locker));
            else promise.Fail(new InvalidOperationException($"AsyncPipeline {Name} was not awaited in time. Locker: {locker}"));
        }
    }

    public void Unlock(object locker)
    {
        if (!m_lockers.Remove(locker))
            throw new InvalidOperationException(
                $"AsyncPipeline {Name} locker not found. Locker: {locker}. Lockers: {Join(m_lockers)}");
        m_logger.Log($"Unlocked by {locker}.");
    }

    static string Join(List<object> each) => string.Join(", ", each);

    PipelineUnlocker Lock(object locker)
    {
        m_lockers.Add(locker);
        m_logger.Log($"Locked by {locker}.");
        return new PipelineUnlocker(this, locker);
    }
}
