using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>Waiting for frames, time and conditions. A cancelled token fails a wait at its next poll.</summary>
public readonly partial struct Promise
{
    /// <summary>Shorter waits complete synchronously.</summary>
    const float ShortestWait = 0.0001f;

    /// <summary>A loop over synchronously completing waits must not block a frame for ever.</summary>
    const int MaxCallsPerFrame = 2048;

    static int s_frame;
    static int s_calls;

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

    /// <summary>Resets the per-frame count after a fresh start, when frame numbers repeat.</summary>
    internal static void ForgetFrameCalls() => s_calls = 0;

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
