using System.Text;
using Engine.Loop;

namespace Foundation.Promises;

/// <summary>
/// A pool of pending operations of one kind. Each entry records whether its operation has completed, how many awaiters
/// and preservations hold it, and which suspended methods wait for it. An entry is freed when its last reference is released.
/// There is one object of each class; see <see cref="PromiseSourceFactory"/>.
/// </summary>
public abstract class PromiseSource
{
    const int MaxHolders = Compact4List<StateMachineHandle>.CompactCount;

    static readonly List<PromiseSource> s_sources = [];

    Entry[] m_entries = new Entry[128];
    int m_count;
    int m_freeList;
    int m_freeCount;

    static PromiseSource() => FreshStart.Add(DeleteAll);

    protected PromiseSource() => s_sources.Add(this);

    /// <summary>How many entries are in use.</summary>
    public int Count => m_count - m_freeCount;

    protected int Capacity => m_entries.Length;

    /// <summary>Whether a promise that ended unobserved has no outcome to lose, so that awaiting it late is allowed.</summary>
    internal virtual bool HasNoOutcome => false;

    public bool IsValid(PromiseHandle handle) =>
        (uint)handle.Id < (uint)m_count && m_entries[handle.Id].Version == handle.Version;

    /// <summary>True as well once the entry is gone.</summary>
    public bool GetIsCompleted(PromiseHandle handle) => !IsValid(handle) || m_entries[handle.Id].IsCompleted;

    public bool IsAwaitable(PromiseHandle handle)
    {
        if (!IsValid(handle)) return false;
        ref var entry = ref m_entries[handle.Id];
        return !entry.IsCompleted && entry.AwaiterCount < entry.Capacity + entry.PreservedCount;
    }

    /// <summary>Awaiters and preservations: how many will still ask for the outcome.</summary>
    public int GetAwaiterCount(PromiseHandle handle) => IsValid(handle) ? m_entries[handle.Id].Holders : 0;

    public string? GetDebugInfo(PromiseHandle handle) => IsValid(handle) ? m_entries[handle.Id].DebugInfo : null;

    public void SetDebugInfo(PromiseHandle handle, string? text)
    {
        if (IsValid(handle)) m_entries[handle.Id].DebugInfo = text;
    }

    public void SetAllowMultipleAwaiters(PromiseHandle handle, bool allow)
    {
        if (IsValid(handle)) m_entries[handle.Id].DisallowMultipleAwaiters = !allow;
    }

    public virtual void GetSummary(StringBuilder text) =>
        text.Append(GetType().Name).Append(": Count=").Append(Count).Append(", Capacity=").Append(Capacity).Append('\n');

    internal static void GetSummaries(StringBuilder text)
    {
        text.Append("Promise Sources:\n-------------------------\n");
        foreach (var source in s_sources) source.GetSummary(text);
        text.Append("-------------------------\n");
    }

    /// <summary>Nothing here is locked, so a promise on another thread would damage others.</summary>
    internal static void CheckThread()
    {
        if (!MainThread.IsCurrent)
            throw new InvalidOperationException("Promises start, are awaited and complete on the main thread only.");
    }

    /// <summary>Frees the entry at once. Methods that still wait for it are dropped and never resume.</summary>
    internal void DeletePromise(PromiseHandle handle)
    {
        if (!IsValid(handle)) return;
        ref var entry = ref m_entries[handle.Id];
        for (var i = 0; i < entry.Waiters.Count; i++) entry.Waiters[i].Drop();
        entry = new Entry { Version = entry.Version + 1, NextFree = m_freeList };
        m_freeList = handle.Id;
        m_freeCount++;
        OnEntryDeleted(handle);
    }

    /// <summary>Counts one more awaiter, who uses up a preservation if there is one.</summary>
    /// <returns>Whether the operation has completed; true as well once the entry is gone.</returns>
    internal bool AddHolder(PromiseHandle handle)
    {
        CheckThread();
        if (!IsValid(handle)) return true;
        ref var entry = ref m_entries[handle.Id];
        if (entry.AwaiterCount >= entry.Capacity) ThrowFull(handle, in entry);
        entry.AwaiterCount++;
        if (entry.PreservedCount > 0) entry.PreservedCount--;
        return entry.IsCompleted;
    }

    /// <summary>An awaiter has taken the outcome or given up; the last holder frees the entry.</summary>
    internal void DecrementAwaiterCount(PromiseHandle handle)
    {
        if (!IsValid(handle))
        {
            LogMisuse($"DecrementAwaiterCount: {handle} is invalid");
            return;
        }
        ref var entry = ref m_entries[handle.Id];
        if (entry.AwaiterCount == 0)
        {
            LogMisuse($"DecrementAwaiterCount: {handle} has less awaiters than requested. Current: 0, Requested: 1");
            return;
        }
        entry.AwaiterCount--;
        if (entry.Holders == 0) DeletePromise(handle);
    }

    /// <summary>Keeps the outcome for that many awaiters to come.</summary>
    /// <returns>False when the entry is gone.</returns>
    internal bool IncrementPreservedCount(PromiseHandle handle, int count)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(count);
        if (!IsValid(handle))
        {
            LogMisuse($"IncrementPreservedCount: {handle} is invalid");
            return false;
        }
        ref var entry = ref m_entries[handle.Id];
        if (entry.Holders + count > MaxHolders)
            throw new PromiseAwaiterCapacityException(
                $"Promise {handle.Id} capacity exceeded (Preserve). "
                + $"Current: {entry.Holders}, Requested: {count}, Capacity: {MaxHolders}.");
        entry.PreservedCount += count;
        return true;
    }

    /// <summary>The announced awaiters will not come.</summary>
    internal void EndPreservation(PromiseHandle handle)
    {
        ref var entry = ref m_entries[handle.Id];
        entry.PreservedCount = 0;
        if (entry.Holders == 0) DeletePromise(handle);
    }

    /// <summary>Notes where the result for the entry's holders lies.</summary>
    internal void SetResults(PromiseHandle handle, PromiseResult results) => m_entries[handle.Id].Results = results;

    /// <summary>An awaiter that doesn't need the result drops its share and its reference.</summary>
    internal void PassOverResult(PromiseHandle handle)
    {
        m_entries[handle.Id].Results?.ConsumeIfExists(new Promise(this, handle));
        DecrementAwaiterCount(handle);
    }

    /// <summary>The method behind the handle resumes when the entry completes.</summary>
    internal void RegisterStateMachine(PromiseHandle handle, StateMachineHandle waiter)
    {
        if (IsValid(handle)) m_entries[handle.Id].Waiters.Add(waiter);
        else LogMisuse($"RegisterStateMachine: {handle} is invalid");
    }

    internal bool HasWaiter(PromiseHandle handle) => IsValid(handle) && m_entries[handle.Id].Waiters.Count > 0;

    /// <summary>The method that has waited longest.</summary>
    internal StateMachineHandle GetFirstWaiter(PromiseHandle handle)
    {
        if (!IsValid(handle)) throw new InvalidOperationException("Promise is invalid, cannot switch to awaiter context.");
        ref var waiters = ref m_entries[handle.Id].Waiters;
        if (waiters.Count == 0) throw new InvalidOperationException("Promise does not have a state machine handle.");
        return waiters[0];
    }

    /// <summary>
    /// Marks the entry completed and resumes its waiters before it returns, the newest first. An outcome must have been
    /// parked for them before.
    /// </summary>
    /// <param name="resumeContextAction">Runs before each waiter, in the waiter's own flow.</param>
    internal void CompletePromise(PromiseHandle handle, Action? resumeContextAction = null)
    {
        if (!IsValid(handle))
        {
            Log.Warning($"[Promise] Internal | {handle} is invalid");
            return;
        }
        if (m_entries[handle.Id].IsCompleted)
        {
            LogMisuse($"{handle} is already completed");
            return;
        }
        m_entries[handle.Id].IsCompleted = true;

        // A resumed method may free this entry or grow the pool, so look it up afresh each time.
        while (IsValid(handle))
        {
            ref var waiters = ref m_entries[handle.Id].Waiters;
            if (waiters.Count == 0) return;
            var newest = waiters[waiters.Count - 1];
            waiters.RemoveAt(waiters.Count - 1);
            newest.Resume(resumeContextAction);
        }
    }

    /// <summary>
    /// Gives the failure to everyone who holds the entry. Without a holder the entry is freed, and the failure kept for a while,
    /// so that awaiting the promise late doesn't look like a success.
    /// </summary>
    internal void FailPromise(PromiseHandle handle, Exception exception)
    {
        if (!IsValid(handle)) return;
        var holders = GetAwaiterCount(handle);
        PromiseExceptions.Add(new Promise(this, handle), exception, holders);
        if (holders > 0) CompletePromise(handle);
        else DeletePromise(handle);
    }

    internal void CancelPromise(PromiseHandle handle, CancellationToken token) =>
        FailPromise(handle, new OperationCanceledException("Promise was canceled.", token));

    /// <summary>For diagnostics: the operations that are still running.</summary>
    protected IEnumerable<PromiseHandle> GetNonCompletedEntries()
    {
        for (var i = 0; i < m_count; i++)
        {
            var handle = new PromiseHandle(i, m_entries[i].Version);
            if (m_entries[i].IsLive && !m_entries[i].IsCompleted) yield return handle;
        }
    }

    protected PromiseHandle Allocate()
    {
        int index;
        if (m_freeCount > 0)
        {
            index = m_freeList;
            m_freeList = m_entries[index].NextFree;
            m_freeCount--;
        }
        else
        {
            if (m_count == m_entries.Length)
            {
                Array.Resize(ref m_entries, m_count * 2);
                OnEntriesResized(m_entries.Length);
            }
            index = m_count++;
        }
        return new PromiseHandle(index, ++m_entries[index].Version);
    }

    protected virtual void OnEntriesResized(int newSize) { }

    protected virtual void OnEntryDeleted(PromiseHandle handle) { }

    /// <summary>Logs a broken invariant of the library; the game can continue.</summary>
    private protected static void LogMisuse(string text) => Log.Exception(new PromiseException("Internal | " + text));

    static void DeleteAll()
    {
        Promise.ForgetFrameCalls();
        StateMachineContainer.EndLife();
        foreach (var source in s_sources)
        {
            for (var i = 0; i < source.m_count; i++)
            {
                var handle = new PromiseHandle(i, source.m_entries[i].Version);
                if (source.m_entries[i].IsLive) source.DeletePromise(handle);
            }
        }
    }

    static void ThrowFull(PromiseHandle handle, in Entry entry) => throw new PromiseAwaiterCapacityException(
        $"Promise {handle.Id} capacity exceeded. Current: {entry.AwaiterCount}, Requested: 1, Capacity: {entry.Capacity}.");

    struct Entry
    {
        /// <summary>Odd while the entry is in use, even while it is free.</summary>
        public int Version;

        public int NextFree;
        public int AwaiterCount;

        /// <summary>Awaiters that were announced and have not come yet.</summary>
        public int PreservedCount;

        public bool IsCompleted;
        public bool DisallowMultipleAwaiters;
        public string? DebugInfo;
        public PromiseResult? Results;
        public Compact4List<StateMachineHandle> Waiters;

        public readonly bool IsLive => (Version & 1) != 0;

        public readonly int Holders => AwaiterCount + PreservedCount;

        public readonly int Capacity => DisallowMultipleAwaiters ? 1 : MaxHolders;
    }
}
