using Foundation.PlayerLoopCustomization;

namespace Foundation.Promises;

/// <summary>Promises that the frame loop completes: at one point of each frame, all pending ones are polled.</summary>
public abstract class WaitPromiseSource<TState> : PromiseSource<TState> where TState : struct, IWaitState
{
    readonly List<PromiseHandle> m_activeHandles = new(64);
    readonly List<PromiseHandle> m_completedHandles = new(64);
    readonly List<PromiseHandle> m_cancelledHandles = [];

    /// <summary>A finished wait keeps no result for later awaiters.</summary>
    internal sealed override bool HasNoOutcome => true;

    public override Promise AllocatePromise(in TState state)
    {
        var promise = base.AllocatePromise(state);
        m_activeHandles.Add(promise.Handle);
        return promise;
    }

    /// <summary>Called once per pump for each pending wait, which counts itself down.</summary>
    protected abstract bool IsOver(ref TState state);

    protected void PumpAt(PlayerLoopInjectPoint point, CustomLoopPriority priority) =>
        PlayerLoopUtility.AddCustomLoopSystem(Pump, point, priority);

    protected virtual void Pump()
    {
        m_completedHandles.Clear();
        m_cancelledHandles.Clear();
        for (var i = m_activeHandles.Count - 1; i >= 0; i--)
        {
            if (IsStillActive(m_activeHandles[i])) continue;
            m_activeHandles[i] = m_activeHandles[^1];
            m_activeHandles.RemoveAt(m_activeHandles.Count - 1);
        }
        // Completed only after the scan, since the resumed methods may start new waits.
        foreach (var handle in m_completedHandles) Finish(handle, isCancelled: false);
        foreach (var handle in m_cancelledHandles) Finish(handle, isCancelled: true);
    }

    bool IsStillActive(PromiseHandle handle)
    {
        if (!IsValid(handle)) return false;
        try
        {
            ref var state = ref GetState(handle);
            if (state.CancellationToken.IsCancellationRequested) m_cancelledHandles.Add(handle);
            else if (IsOver(ref state)) m_completedHandles.Add(handle);
            else return true;
            return false;
        }
        catch (Exception exception)
        {
            LogFailure(exception);
            return true;
        }
    }

    void Finish(PromiseHandle handle, bool isCancelled)
    {
        try
        {
            if (isCancelled) CancelPromise(handle, GetState(handle).CancellationToken);
            else if (GetAwaiterCount(handle) == 0) DeletePromise(handle);
            else CompletePromise(handle);
        }
        catch (Exception exception)
        {
            LogFailure(exception);
        }
    }

    void LogFailure(Exception exception) => Log.Exception(new PromiseException($"Exception in {GetType().Name}", exception));
}
