namespace Foundation.Promises;

/// <summary>Reference counting and completion of entries.</summary>
public abstract partial class PromiseSource
{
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

    static void ThrowFull(PromiseHandle handle, in Entry entry) => throw new PromiseAwaiterCapacityException(
        $"Promise {handle.Id} capacity exceeded. Current: {entry.AwaiterCount}, Requested: 1, Capacity: {entry.Capacity}.");

    /// <summary>Logs a broken invariant of the library; the game can continue.</summary>
    private protected static void LogMisuse(string text) => Log.Exception(new PromiseException("Internal | " + text));
}
