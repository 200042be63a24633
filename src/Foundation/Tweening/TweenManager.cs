using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Foundation.PlayerLoopCustomization;
using Foundation.Timing;

namespace Foundation.Tweening;

/// <summary>
/// Runs all tweens. Each interpolates four floats from a start to an end, and has a setter that applies them. The values of all
/// tweens are advanced together, on several cores, while components are updated; the setters follow on the main thread. Configure
/// a tween in the frame in which it is added.
/// </summary>
public sealed class TweenManager : IDisposable
{
    const int InitialCapacity = 512;

    /// <summary>The most tweens added or removed in one pass. The rest follow in the next pass, half a frame later.</summary>
    const int MaxChanges = 512;

    /// <summary>A play that has progressed this far counts as finished.</summary>
    const float AlmostOver = 0.99999f;

    /// <summary>A tween that ends within half a frame ends now.</summary>
    const float ShortestRest = 1 / 120f;

    readonly TweenJob m_job = new();
    readonly Queue<NativeTweenData> m_added = new(InitialCapacity);
    readonly Queue<TweenHandle> m_killed = new(InitialCapacity);
    readonly Stack<int> m_freeSlots = new(InitialCapacity);

    /// <summary>The numeric state of the running tweens, densely packed.</summary>
    NativeTweenData[] m_running = new NativeTweenData[InitialCapacity];
    int m_runningCount;

    /// <summary>By <see cref="TweenHandle.Index"/>.</summary>
    ManagedTweenData[] m_slots = new ManagedTweenData[InitialCapacity];
    int m_slotCount;
    bool m_isWaitingForIntegration;

    TweenManager()
    {
        PlayerLoopUtility.AddCustomLoopSystem(PreUpdate, PlayerLoopInjectPoint.BeforeUpdate, CustomLoopPriority.VeryHigh);
        PlayerLoopUtility.AddCustomLoopSystem(Update, PlayerLoopInjectPoint.AfterUpdate, CustomLoopPriority.High);
        FreshStart.Add(Clear);
    }

    public static TweenManager Instance => DI.Resolve<TweenManager>();

    /// <summary>Starts a tween that plays once. Its first step shows after the updates of the next frame.</summary>
    /// <param name="updateImmediately">Shows the start value before the call returns, so also while a delay runs.</param>
    public TweenHandle Add(
        Vector4 p0, Vector4 p1, float duration, JTEase ease, JTInterpolation interpolation, in ContextParams contextParams,
        TweenSetter setter, bool updateImmediately = false,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0)
    {
        JTNativeEaseFunctions.ValidateEase(ease);
        var managed = TakeSlot();
        managed.Setter = setter;
        managed.SetterContext = contextParams;
        (managed.Ease, managed.Duration, managed.Delay) = (ease, duration, 0);
        (managed.LoopType, managed.LoopCount) = (TweenLoopType.None, 0);
        (managed.CallerFilePath, managed.CallerLineNumber) = (callerFilePath, callerLineNumber);

        var handle = managed.Handle;
        var native = new NativeTweenData
        {
            Handle = handle,
            StartValue = p0,
            EndValue = p1,
            InverseDuration = 1 / duration,
            Ease = ease,
            Interpolation = interpolation,
            PreviousValue = p0,
            CurrentValue = p0,
        };
        m_added.Enqueue(native);
        if (updateImmediately) setter(managed.SetterContext, native, p0, native.ValueAt(0, JTNativeEaseFunctions.Tables));
        return handle;
    }

    /// <summary>Ends a tween where it stands. Its kill callbacks run before the call returns.</summary>
    public void Kill(TweenHandle handle)
    {
        if (!IsValid(handle)) return;
        var managed = m_slots[handle.Index];
        if (managed.IsKilled) return;
        managed.IsKilled = true;
        if (managed.Log) Log.Message($"Tween {handle} ends ({managed.GetDebugInfo()})");
        CallBack(managed, managed.OnKilled, managed.KilledContext, "Exception in tween killed callback.");
        m_killed.Enqueue(handle);
    }

    public bool IsValid(TweenHandle handle) => Find(handle) != null;

    /// <summary>
    /// Callbacks are called in registration order. Their contexts are merged, and the first one wins a conflict.
    /// </summary>
    public void SetOnCompleted(TweenHandle handle, in ContextParams contextParams, TweenCompletedDelegate onCompleted)
    {
        if (Find(handle) is not { } managed) return;
        managed.CompletedContext = managed.CompletedContext.Join(contextParams);
        managed.OnCompleted += onCompleted;
    }

    /// <summary>As <see cref="SetOnCompleted"/>, for the end of the tween whether it was killed or has completed.</summary>
    public void SetOnKilled(TweenHandle handle, in ContextParams contextParams, TweenCompletedDelegate onKilled)
    {
        if (Find(handle) is not { } managed) return;
        managed.KilledContext = managed.KilledContext.Join(contextParams);
        managed.OnKilled += onKilled;
    }

    /// <param name="loopCount">Repetitions after the present play; below 0 for ever.</param>
    public void SetLoops(TweenHandle handle, TweenLoopType loopType, int loopCount)
    {
        if (Find(handle) is { } managed) (managed.LoopType, managed.LoopCount) = (loopType, loopCount);
    }

    /// <summary>Seconds before the first play.</summary>
    public void SetDelay(TweenHandle handle, float delay)
    {
        if (Find(handle) is { } managed) managed.Delay = delay;
    }

    /// <summary>Lets the tween begin that many seconds into its play.</summary>
    public void SetStartTime(TweenHandle handle, float startTime) => SetDelay(handle, -startTime);

    /// <summary>Kills the tween once the object is destroyed.</summary>
    public void BindLifetime(TweenHandle handle, EngineObject boundObject)
    {
        if (Find(handle) is { } managed) managed.BoundObject = boundObject;
    }

    /// <summary>
    /// Sets the source location that reports of the tween point to, for helpers that start tweens for their callers.
    /// </summary>
    public void SetCallerInfo(TweenHandle handle, string caller, int lineNumber)
    {
        if (Find(handle) is { } managed) (managed.CallerFilePath, managed.CallerLineNumber) = (caller, lineNumber);
    }

    /// <summary>Writes a line to the log when the tween ends.</summary>
    public void SetLog(TweenHandle handle, bool log)
    {
        if (Find(handle) is { } managed) managed.Log = log;
    }

    public float GetDelay(TweenHandle handle) => Find(handle)?.Delay ?? 0;

    /// <summary>One play with its delay, without repetitions.</summary>
    public float GetTotalDuration(TweenHandle handle) => Find(handle) is { } managed ? managed.Duration + managed.Delay : 0;

    public void Dispose()
    {
        Clear();
        PlayerLoopUtility.RemoveCustomLoopSystem(PreUpdate, PlayerLoopInjectPoint.BeforeUpdate);
        PlayerLoopUtility.RemoveCustomLoopSystem(Update, PlayerLoopInjectPoint.AfterUpdate);
    }

    ManagedTweenData? Find(TweenHandle handle) =>
        (uint)handle.Index < (uint)m_slotCount && m_slots[handle.Index].Handle.Version == handle.Version
            ? m_slots[handle.Index]
            : null;

    ManagedTweenData TakeSlot()
    {
        if (!m_freeSlots.TryPop(out int index))
        {
            index = m_slotCount++;
            if (index == m_slots.Length) Array.Resize(ref m_slots, 2 * index);
            m_slots[index] = new ManagedTweenData();
        }

        var slot = m_slots[index];
        slot.Handle = new TweenHandle(index, slot.Handle.Version + 1);
        return slot;
    }

    void LeaveSlot(ManagedTweenData slot)
    {
        slot.Handle = slot.Handle with { Version = slot.Handle.Version + 1 };
        slot.IsKilled = false;
        slot.Clear();
        m_freeSlots.Push(slot.Handle.Index);
    }

    /// <summary>Drops all tweens without calling their callbacks.</summary>
    void Clear()
    {
        m_job.Complete();
        m_isWaitingForIntegration = false;
        m_added.Clear();
        m_killed.Clear();
        m_runningCount = 0;
        for (int i = 0; i < m_slotCount; i++)
        {
            if (m_slots[i].Handle.Version % 2 != 0) LeaveSlot(m_slots[i]);
        }
    }

    /// <summary>Starts the job, which runs on other cores beside the updates of components.</summary>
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
        CallBack(managed, managed.OnCompleted, managed.CompletedContext, "Exception in tween completed callback.");
        Kill(managed.Handle);
    }

    void CallBack(ManagedTweenData managed, TweenCompletedDelegate? callbacks, in ContextParams context, string failure)
    {
        foreach (var callback in Delegate.EnumerateInvocationList(callbacks))
        {
            try { callback(context); }
            catch (Exception exception) { Report(managed, failure, exception); }
        }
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

/// <summary>What a tween does at its end while it has repetitions left.</summary>
public enum TweenLoopType
{
    None = 0,
    Restart = 1,

    /// <summary>Plays every other time backwards.</summary>
    Yoyo = 2,
}

/// <summary>
/// Writes the value of a tween to whatever it moves. Make it a static function that finds its target in the context, so that
/// starting a tween allocates nothing.
/// </summary>
/// <param name="previous">The value of the last call; at first the value that the tween started with.</param>
public delegate void TweenSetter(in ContextParams context, in NativeTweenData data, Vector4 previous, Vector4 current);
