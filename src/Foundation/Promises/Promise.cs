using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using System.Text;
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>
/// The game's lightweight task type, returned and awaited by its asynchronous methods. A promise is a small value that owns
/// nothing: it carries its outcome itself when that was known at once, and otherwise refers to a pooled entry, so that waiting
/// allocates nothing. Promises belong to the main thread.
/// </summary>
/// <remarks>
/// A cancelled token fails a wait at its next poll. An entry lives while it is awaited. To await a promise that may have ended by then, or more than once, call
/// <see cref="PromiseExtensions.Preserve(Promise, int)"/> when it is made.
/// </remarks>
[AsyncMethodBuilder(typeof(AsyncPromiseMethodBuilder))]
public readonly struct Promise : IEquatable<Promise>
{
    /// <summary>Shorter waits complete synchronously.</summary>
    const float ShortestWait = 0.0001f;

    /// <summary>A loop over synchronously completing waits must not block a frame for ever.</summary>
    const int MaxCallsPerFrame = 2048;

    static int s_frame;
    static int s_calls;

    /// <summary>
    /// The source of a pending promise, or the exception of one that failed at once; the handle tells which. Promises are
    /// copied much, and two fields fit into registers.
    /// </summary>
    readonly object? m_sourceOrException;

    internal Promise(PromiseSource source, PromiseHandle handle) => (m_sourceOrException, Handle) = (source, handle);

    Promise(Exception exception) => m_sourceOrException = exception;

    /// <summary>The source that completes the promise; null if its outcome was known at once.</summary>
    public PromiseSource? Source => Handle.IsValid ? Unsafe.As<PromiseSource>(m_sourceOrException) : null;

    public PromiseHandle Handle { get; }

    /// <summary>The promise succeeded synchronously. Also true for the default value.</summary>
    public bool HasLocalResult => m_sourceOrException is null;

    /// <summary>The promise failed synchronously.</summary>
    public bool HasLocalException => LocalException is not null;

    public Exception? LocalException => Handle.IsValid ? null : Unsafe.As<Exception>(m_sourceOrException);

    /// <summary>Whether one more method could still wait for it.</summary>
    public bool IsAwaitable => Source is { } source && source.IsAwaitable(Handle);

    /// <summary>True once there is an outcome to take, or the promise no longer exists.</summary>
    internal bool IsCompleted => Source is not { } source || source.GetIsCompleted(Handle);

    /// <summary>Whether a method is suspended on it.</summary>
    internal bool IsAwaited => Source is { } source && source.HasWaiter(Handle);

    public static Promise Resolved() => default;

    public static Promise<T> Resolved<T>(T result) => result;

    public static Promise Failed(Exception exception) => new(exception);

    /// <summary>
    /// A promise that the caller completes by hand: <c>Resolve</c>, <c>Fail</c> or <c>Delete</c>. It fails when the token is
    /// cancelled.
    /// </summary>
    public static Promise Create(CancellationToken token = default) =>
        PromiseSourceFactory.GetOrCreate<ManualResolutionPromiseSource>().Create(token);

    /// <summary>Appends how many promises and waiting methods there are, for the debug panel.</summary>
    public static void GetSummary(StringBuilder text)
    {
        PromiseSource.GetSummaries(text);
        StateMachineUsage.GetSummaries(text);
    }

    public PromiseAwaiter GetAwaiter() => new(this);

    /// <summary>The same operation, seen as one with a result.</summary>
    public Promise<T> Convert<T>() => new(this, default!);

    /// <summary>Promises are equal if they name the same operation; all that carry their outcome themselves are equal.</summary>
    public bool Equals(Promise other) => Handle == other.Handle && ReferenceEquals(Source, other.Source);

    public override bool Equals(object? other) => other is Promise promise && Equals(promise);

    public override int GetHashCode() => Handle.GetHashCode();

    public static bool operator ==(Promise a, Promise b) => a.Equals(b);

    public static bool operator !=(Promise a, Promise b) => !a.Equals(b);

    /// <summary>
    /// Ends when all have succeeded, or with the failure of the first in the given order that has failed, once those
    /// before it have succeeded.
    /// </summary>
    public static Promise WhenAll(IEnumerable<Promise> promises) => WhenAll(promises.ToArray());

    /// <inheritdoc cref="WhenAll(IEnumerable{Promise})"/>
    public static async Promise WhenAll(params Promise[] promises)
    {
        var held = 0;
        var taken = 0;
        try
        {
            // All are held from the start: one may end long before its turn comes.
            for (; held < promises.Length; held++) promises[held].Hold();
            while (taken < held) await new HeldPromise(promises[taken++]);
        }
        finally
        {
            while (taken < held) promises[taken++].ReleaseHold();
        }
    }

    /// <summary>Ends with the first to end, and fails if that one has failed. The other runs on.</summary>
    /// <returns>The winner, for comparison; its outcome has been taken.</returns>
    public static async Promise<Promise> Race(Promise a, Promise b)
    {
        a.Hold();
        b.Hold();
        while (!a.IsCompleted && !b.IsCompleted) await Yield();
        var (winner, loser) = a.IsCompleted ? (a, b) : (b, a);
        loser.ReleaseHold();
        winner.TakeOutcome();
        return winner;
    }

    /// <summary>Calls the action that many times, with pauses between. A failure of the action is logged and ends it.</summary>
    /// <param name="interval">Seconds of play.</param>
    /// <param name="waitFirst">Whether to pause before the first call, too.</param>
    public static Promise Repeat(
        int count, float interval, Action action, bool waitFirst = false, CancellationToken token = default) =>
        Repeat(count, interval, _ => action(), waitFirst, token);

    /// <inheritdoc cref="Repeat(int, float, Action, bool, CancellationToken)"/>
    public static Promise Repeat(
        int count, float interval, Action<int> action, bool waitFirst = false, CancellationToken token = default)
    {
        return RepeatAsync(count, interval, Call, waitFirst, token);

        Promise Call(int index)
        {
            action(index);
            return Resolved();
        }
    }

    /// <inheritdoc cref="Repeat(int, float, Action, bool, CancellationToken)"/>
    public static Promise Repeat(
        int count, float interval, Func<Promise> action, bool waitFirst = false, CancellationToken token = default) =>
        RepeatAsync(count, interval, _ => action(), waitFirst, token);

    /// <summary>Resumes before the updates of the next frame.</summary>
    public static Promise Yield(CancellationToken ct = default) => AfterFrames(1, ct);

    /// <inheritdoc cref="Yield"/>
    public static Promise NextFrame(CancellationToken ct = default) => AfterFrames(1, ct);

    /// <summary>Resumes after the late updates of the next frame.</summary>
    public static Promise YieldLate(CancellationToken ct = default) =>
        PromiseSourceFactory.GetOrCreate<WaitLateFramesPromiseSource>().AllocatePromise(new FrameCount(1, ct));

    /// <summary>Resumes directly before the next late updates, which may be those of this frame.</summary>
    public static Promise YieldBeforeLateUpdate(CancellationToken ct = default) =>
        PromiseSourceFactory.GetOrCreate<WaitBeforeLateUpdateFramesPromiseSource>().AllocatePromise(new(ct));

    /// <summary>Resumes at the start or the end of a frame, whichever comes first.</summary>
    public static Promise NextFrameSyncPoint(CancellationToken ct = default) =>
        PromiseSourceFactory.GetOrCreate<WaitSyncPointPromiseSource>().AllocatePromise(new(ct));

    /// <summary>Resumes before the updates of the frame that many frames ahead; at once for fewer than one.</summary>
    public static Promise WaitFrames(int frames, CancellationToken ct = default)
    {
        if (frames >= 1) return AfterFrames(frames, ct);
        return IsWithinFrameCalls() ? Resolved() : AfterFrames(1, ct);
    }

    /// <summary>
    /// Waits for seconds of play: they follow the time scale, and a frame counts as 1/30 of a second at most.
    /// </summary>
    public static Promise Wait(float seconds, CancellationToken ct = default)
    {
        // Turned round, so that a wait for "not a number" ends.
        if (!(seconds > ShortestWait))
        {
            if (IsWithinFrameCalls()) return Resolved();
            seconds = ShortestWait;
        }
        return PromiseSourceFactory.GetOrCreate<WaitSecondsPromiseSource>().AllocatePromise(new(seconds, ct));
    }

    /// <inheritdoc cref="Wait(float, CancellationToken)"/>
    public static Promise Wait(TimeSpan time, CancellationToken ct = default) => Wait((float)time.TotalSeconds, ct);

    /// <summary>Tests the condition at once and then before the updates of each frame.</summary>
    /// <param name="timeout">Seconds of play; none when not above 0.</param>
    /// <returns>False when the time ran out.</returns>
    public static Promise<bool> WaitUntil(Func<bool> condition, float timeout = -1, CancellationToken ct = default) =>
        WaitUntil(condition, static condition => condition(), timeout, ct);

    /// <summary>The same with a context, so that the condition can be a static function.</summary>
    public static async Promise<bool> WaitUntil<TContext>(
        TContext context, Func<TContext, bool> condition, float timeout = -1, CancellationToken ct = default)
    {
        if (!IsWithinFrameCalls()) await Yield(ct);
        ct.ThrowIfCancellationRequested();
        var elapsed = 0f;
        while (!condition(context))
        {
            await Yield(ct);
            if (timeout <= 0) continue;
            elapsed += TimeUtility.ClampedDeltaTime;
            if (elapsed >= timeout) return false;
        }
        return true;
    }

    /// <summary>Waits frame by frame until the time is used up.</summary>
    /// <returns>By how much the last frame went beyond it; take that off the next wait to keep in step.</returns>
    public static async Promise<float> WaitContinuous(float seconds, CancellationToken ct = default)
    {
        if (!TryCountFrameCall()) throw TooManyFrameCalls();
        while (seconds > ShortestWait)
        {
            await Yield(ct);
            seconds -= TimeUtility.ClampedDeltaTime;
        }
        return Math.Max(0, -seconds);
    }

    /// <summary>Waits frame by frame until the elapsed time has reached the given step of the interval.</summary>
    /// <returns>The elapsed time then.</returns>
    public static async Promise<float> WaitStep(float interval, int step, float elapsed)
    {
        if (!TryCountFrameCall()) throw TooManyFrameCalls();
        elapsed = Math.Max(0, elapsed);
        while (elapsed < interval * step)
        {
            await Yield();
            elapsed += TimeUtility.ClampedDeltaTime;
        }
        return elapsed;
    }

    /// <summary>Makes the caller a holder of the promise, until <see cref="TakeOutcome"/> or <see cref="ReleaseHold"/>.</summary>
    /// <returns>Whether it has completed.</returns>
    internal bool Hold() => Source is not { } source || source.AddHolder(Handle);

    /// <summary>Ends the hold without an outcome.</summary>
    internal void ReleaseHold()
    {
        if (Source is { } source && source.IsValid(Handle)) source.PassOverResult(Handle);
    }

    internal void Wait(Action continuation)
    {
        var waiter = continuation.Target as StateMachineContainer ?? ContinuationContainer.Rent(continuation);
        Source!.RegisterStateMachine(Handle, waiter.Handle);
    }

    /// <summary>Ends the hold; throws if the promise has failed.</summary>
    internal void TakeOutcome()
    {
        ThrowFailure();
        if (Source is not { } source) return;
        if (source.IsValid(Handle)) source.PassOverResult(Handle);
        else if (!source.HasNoOutcome) Log.Exception(TooLate());
    }

    /// <inheritdoc cref="TakeOutcome()"/>
    internal T TakeOutcome<T>()
    {
        ThrowFailure();
        if (Source is not { } source)
            throw new InvalidPromiseException(
                $"Cannot get result of invalid promise of type {typeof(T).Name} with handle {Handle}. "
                + "Source: null. PromiseHandle is invalid and no local result available.");
        if (!source.IsValid(Handle)) throw TooLate($" of type {typeof(T).Name}");
        var result = PromiseResult<T>.Consume(this);
        source.DecrementAwaiterCount(Handle);
        return result;
    }

    /// <summary>Resets the per-frame count after a fresh start, when frame numbers repeat.</summary>
    internal static void ForgetFrameCalls() => s_calls = 0;

    void ThrowFailure()
    {
        if (LocalException is { } localException) ExceptionDispatchInfo.Throw(localException);
        if (PromiseExceptions.Count == 0 || !PromiseExceptions.TryConsume(this, out var exception)) return;
        ReleaseHold();
        ExceptionDispatchInfo.Throw(exception);
    }

    /// <summary>The promise had ended, and been forgotten, before it was awaited.</summary>
    Exception TooLate(string type = "") => new InvalidPromiseException(
        $"Cannot await invalid promise{type} with handle {Handle}. Source: {Source!.GetType().Name}").SetSilent();

    static async Promise RepeatAsync(
        int count, float interval, Func<int, Promise> action, bool waitFirst, CancellationToken token)
    {
        if (waitFirst) await Wait(interval, token);
        for (var i = 0; i < count; i++)
        {
            if (i > 0) await Wait(interval, token);
            token.ThrowIfCancellationRequested();
            try
            {
                await action(i);
            }
            catch (Exception exception)
            {
                Log.Exception(new PromiseException("Exception in Repeat", exception));
                return;
            }
        }
    }

    static Promise AfterFrames(int frames, CancellationToken ct) =>
        PromiseSourceFactory.GetOrCreate<WaitFramesPromiseSource>().AllocatePromise(new FrameCount(frames, ct));

    /// <summary>Counts a synchronously completing wait; beyond the per-frame limit it must really suspend.</summary>
    static bool IsWithinFrameCalls()
    {
        if (TryCountFrameCall()) return true;
        Log.Exception(TooManyFrameCalls());
        return false;
    }

    static bool TryCountFrameCall()
    {
        if (s_frame != TimeUtility.FrameCount)
        {
            s_frame = TimeUtility.FrameCount;
            s_calls = 0;
        }
        return ++s_calls <= MaxCallsPerFrame;
    }

    static PromiseException TooManyFrameCalls() => new($"Calls this frame exceeded MAX_CALLS = {MaxCallsPerFrame}");
}
