using Engine.Logging;
using Foundation.Timing;

namespace Foundation.Tweening;

/// <summary>The tweens' frame: the jobs are started before the updates, and their results are applied after them.</summary>
public sealed partial class TweenManager
{
    /// <summary>The most tweens added or removed in one pass. The rest follow in the next pass, half a frame later.</summary>
    const int MaxChanges = 512;

    /// <summary>A play that has progressed this far counts as finished.</summary>
    const float AlmostOver = 0.99999f;

    /// <summary>A tween that ends within half a frame ends now.</summary>
    const float ShortestRest = 1 / 120f;

    void PreUpdate()
    {
        ProcessAddQueue();
        ProcessKillQueue();
        if (m_runningCount == 0) return;
        m_job.Schedule(m_running, m_runningCount, TimeUtility.ClampedDeltaTime);
        m_isWaitingForIntegration = true;
    }

    void Update()
    {
        if (m_isWaitingForIntegration)
        {
            m_job.Complete();
            // Tweens that setters and callbacks add or kill wait in their queues, so the table stays as it is.
            for (int i = m_runningCount - 1; i >= 0; i--) Integrate(ref m_running[i]);
            m_isWaitingForIntegration = false;
        }

        ProcessAddQueue();
        ProcessKillQueue();
    }

    void Integrate(ref NativeTweenData native)
    {
        var managed = m_slots[native.Handle.Index];
        if (managed.IsKilled) return;
        if (!ReferenceEquals(managed.BoundObject, null) && managed.BoundObject.IsDestroyed)
        {
            // Its owner may still kill it, in OnDisable or OnDestroy.
            if (!managed.BoundObject.IsTornDown) return;
            Log.Warning($"TweenManager: Bound object {managed.BoundObject.GetType().Name} is destroyed, "
                + $"killing tween {native.Handle} ({managed.GetDebugInfo()})");
            Kill(native.Handle);
            return;
        }

        if (native.Time >= 0 && !TryShow(ref native, managed)) return;
        if (native.NormalizedTime <= AlmostOver) return;
        if (managed.LoopType != TweenLoopType.None && managed.LoopCount != 0) Repeat(ref native, managed);
        else Complete(managed);
    }

    bool TryShow(ref NativeTweenData native, ManagedTweenData managed)
    {
        try
        {
            if (native.CurrentValue.IsNanOrInfinity()) throw NotFinite(native, managed);
            if (managed.LoopType == TweenLoopType.None
                && native.NormalizedTime <= AlmostOver && native.Time > managed.Duration - ShortestRest)
            {
                native.Time = managed.Duration;
                native.NormalizedTime = 1;
                native.CurrentValue = native.ValueAt(1, JTNativeEaseFunctions.Tables);
            }

            managed.Setter(managed.SetterContext, native, native.PreviousValue, native.CurrentValue);
            return true;
        }
        catch (Exception exception)
        {
            Report(managed, "Exception in tween setter", exception);
            Kill(native.Handle);
            return false;
        }
    }

    /// <summary>The time beyond the end counts for the next play; the delay doesn't come again.</summary>
    static void Repeat(ref NativeTweenData native, ManagedTweenData managed)
    {
        native.Time -= 1 / native.InverseDuration;
        if (managed.LoopCount > 0) managed.LoopCount--;
        if (managed.LoopType != TweenLoopType.Yoyo) return;
        (native.StartValue, native.EndValue) = (native.EndValue, native.StartValue);
        native.Ease = managed.Ease = JTNativeEaseFunctions.GetReversedEase(managed.Ease);
    }

    void Complete(ManagedTweenData managed)
    {
        try
        {
            managed.OnCompleted?.Invoke(managed.CompletedContext);
        }
        catch (Exception exception)
        {
            Report(managed, "Exception in tween completed callback.", exception);
        }

        Kill(managed.Handle);
    }

    void ProcessAddQueue()
    {
        int count = Math.Min(m_added.Count, MaxChanges);
        if (m_runningCount + count > m_running.Length) Array.Resize(ref m_running, 2 * m_running.Length);
        for (int i = 0; i < count; i++)
        {
            var native = m_added.Dequeue();
            var managed = m_slots[native.Handle.Index];
            native.Time = -managed.Delay;
            managed.Position = m_runningCount;
            m_running[m_runningCount++] = native;
        }

        if (m_added.Count > 0) Log.Exception(new InvalidOperationException("Max iterations reached in ProcessAddQueue"));
    }

    void ProcessKillQueue()
    {
        // One that was killed while it still waits to be added can't be taken out yet.
        if (m_added.Count > 0) return;
        int count = Math.Min(m_killed.Count, MaxChanges);
        for (int i = 0; i < count; i++)
        {
            var managed = m_slots[m_killed.Dequeue().Index];
            ref var last = ref m_running[--m_runningCount];
            m_slots[last.Handle.Index].Position = managed.Position;
            m_running[managed.Position] = last;
            LeaveSlot(managed);
        }

        if (m_killed.Count > 0) Log.Exception(new InvalidOperationException("Max iterations reached in ProcessKillQueue"));
    }

    static Exception NotFinite(in NativeTweenData native, ManagedTweenData managed) => new NotFiniteNumberException(
        $"Nan or infinity in tween setter: ({managed.GetDebugInfo()})\n"
        + $"current={native.CurrentValue}\nstart={native.StartValue}\nend={native.EndValue}\n"
        + $"invDuration={native.InverseDuration}\n"
        + $"time={native.Time}\nnormTime={native.NormalizedTime}\nease={native.Ease}");

    static void Report(ManagedTweenData managed, string message, Exception cause)
    {
        var exception = new CallbackException(message, cause);
        exception.Data["additionalInfo"] = managed.GetDebugInfo();
        Log.Exception(exception);
    }
}
