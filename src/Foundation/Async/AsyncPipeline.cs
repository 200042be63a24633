namespace Foundation.Async;

/// <summary>
/// A gate between users, who come and go and never wait, and lockers, who close it: a locker waits until no user is
/// inside, and until it unlocks, new users are refused. Several lockers can hold the gate at once.
/// </summary>
public sealed class AsyncPipeline(string name) : ILogTag
{
    readonly List<object> m_users = [];
    readonly List<object> m_lockers = [];
    readonly List<(object Locker, Promise<PipelineUnlocker> Promise)> m_lockerQueue = [];

    public string Name { get; } = name;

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
            throw new InvalidOperationException($"AsyncPipeline {Name} is locked. User: {user}. Lockers: {string.Join(", ", m_lockers)}");
        if (m_users.Contains(user))
            throw new InvalidOperationException($"AsyncPipeline {Name} user already entered. User: {user}");
        m_users.Add(user);
        return new PipelineExiter(this, user);
    }

    /// <summary>Dispose of what it returns to open the gate again.</summary>
    public Promise<PipelineUnlocker> LockAsync(object locker)
    {
        ArgumentNullException.ThrowIfNull(locker);
        if (IsFree) return Lock(locker);
        var promise = Promise<PipelineUnlocker>.Create();
        m_lockerQueue.Add((locker, promise));
        return promise;
    }

    internal void Exit(object user)
    {
        if (!m_users.Remove(user))
            throw new InvalidOperationException($"AsyncPipeline {Name} - user not found. User: {user}. Users: {string.Join(", ", m_users)}");
        if (!IsFree) return;
        var waiting = m_lockerQueue.ToArray();
        m_lockerQueue.Clear();
        foreach (var (locker, promise) in waiting)
        {
            // Whoever doesn't wait for the gate would not open it either.
            if (promise.Untyped.IsAwaited) promise.Resolve(Lock(locker));
            else promise.Fail(new InvalidOperationException($"AsyncPipeline {Name} was not awaited in time. Locker: {locker}"));
        }
    }

    internal void Unlock(object locker)
    {
        if (!m_lockers.Remove(locker))
            throw new InvalidOperationException(
                $"AsyncPipeline {Name} locker not found. Locker: {locker}. Lockers: {string.Join(", ", m_lockers)}");
    }

    PipelineUnlocker Lock(object locker)
    {
        m_lockers.Add(locker);
        return new PipelineUnlocker(this, locker);
    }
}
