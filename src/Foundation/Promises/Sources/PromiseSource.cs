using System.Text;
using Engine.Loop;

namespace Foundation.Promises;

/// <summary>
/// A pool of pending operations of one kind. Each entry records whether its operation has completed, how many awaiters
/// and preservations hold it, and which suspended methods wait for it. An entry is freed when its last reference is released.
/// There is one object of each class; see <see cref="PromiseSourceFactory"/>.
/// </summary>
public abstract partial class PromiseSource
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

    /// <summary>For diagnostics: the operations that are still running.</summary>
    protected IEnumerable<PromiseHandle> GetNonCompletedEntries()
    {
        for (var i = 0; i < m_count; i++)
        {
            var handle = new PromiseHandle(i, m_entries[i].Version);
            if (m_entries[i].IsLive && !m_entries[i].IsCompleted) yield return handle;
        }
    }

    /// <summary>Nothing here is locked, so a promise on another thread would damage others.</summary>
    internal static void CheckThread()
    {
        if (!MainThread.IsCurrent)
            throw new InvalidOperationException("Promises start, are awaited and complete on the main thread only.");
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

    protected virtual void OnEntriesResized(int newSize) { }

    protected virtual void OnEntryDeleted(PromiseHandle handle) { }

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
