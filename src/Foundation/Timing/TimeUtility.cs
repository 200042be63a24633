using Engine.Loop;
using Times = Engine.Loop.Time;

namespace Foundation.Timing;

/// <summary>The times of the current frame, cached for readers on any thread, and the wall clock as Unix time.</summary>
public static class TimeUtility
{
    /// <summary>Each frame counts as no longer and no shorter than this, so that a hitch does not make things jump.</summary>
    const float LongestFrame = 1 / 30f;
    const float ShortestFrame = 1f / Times.HighestFrameRate;

    public static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    static int s_frameCount;

    static TimeUtility()
    {
        FrameLoop.Add(FrameStep.BeforeUpdate, int.MinValue, ReadClocks);
        ReadClocks();
    }

    /// <summary>The scaled length of the frame, with its real length held between 1/120 and 1/30 of a second.</summary>
    public static float ClampedDeltaTime { get; private set; }

    public static float SmoothDeltaTime { get; private set; }

    public static float UnscaledDeltaTime { get; private set; }

    public static float Time { get; private set; }

    public static float UnscaledTime { get; private set; }

    public static float RealtimeSinceStartup { get; private set; }

    public static float TimeScale { get; private set; }

    /// <summary>Written last: a thread that reads it first sees the other times of this frame or a later one.</summary>
    public static int FrameCount => Volatile.Read(ref s_frameCount);

    public static long UnixMilliseconds => Times.UtcNow.ToUnixTimeMilliseconds();

    public static long UnixSeconds => Times.UtcNow.ToUnixTimeSeconds();

    /// <summary>The local wall clock written as if it were UTC.</summary>
    public static long LocalUnixMilliseconds => (Times.LocalNow.DateTime - UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>Whole milliseconds, halves to even. Stops at the bounds of 32 bits, about 24.8 days.</summary>
    public static long SecToMs(float seconds) => (int)MathF.Round(seconds * 1000);

    public static float MsToSecF(long milliseconds) => milliseconds * 0.001f;

    /// <summary>Happens by itself before the updates of each frame.</summary>
    public static void SetCachedValues(
        float delta, float smoothDelta, float unscaledDelta,
        float time, float unscaledTime, float sinceStart, float scale, int frame)
    {
        SmoothDeltaTime = smoothDelta;
        UnscaledDeltaTime = unscaledDelta;
        Time = time;
        UnscaledTime = unscaledTime;
        RealtimeSinceStartup = sinceStart;
        TimeScale = scale;

        // The thousandth keeps the division finite while the game stands still.
        var divisor = scale + 0.001;
        ClampedDeltaTime = (float)(divisor * Math.Clamp((float)(delta / divisor), ShortestFrame, LongestFrame));
        Volatile.Write(ref s_frameCount, frame);
    }

    static void ReadClocks() => SetCachedValues(
        Times.Delta, Times.SmoothDelta, Times.UnscaledDelta, (float)Times.Now, (float)Times.UnscaledNow, (float)Times.SinceStart,
        Times.Scale, Times.Frame);
}
