using Engine.Loop;

namespace Foundation;

/// <summary>
/// Records the frame rate of every picture in a context, such as a level, and reports the statistics when the player leaves it.
/// Costs nothing in between.
/// </summary>
public static class AppPerformanceMonitor
{
    const int MinSampleCount = 600;
    const int MaxSampleCount = 3600;
    const double ThrottleSeconds = 15;

    /// <summary>A ring buffer: only the latest samples of a long stay count.</summary>
    static readonly ushort[] s_fpsSamples = new ushort[MaxSampleCount];

    static string? s_currentContext;
    static string? s_pausedContext;
    static int s_currentIndex;
    static double s_lastFrameTime;
    static double s_lastSendTime = -ThrottleSeconds;

    /// <summary>Ends whatever else was being watched.</summary>
    public static void StartMonitoring(string context)
    {
        if (s_currentContext == context) return;
        if (s_currentContext != null) EndMonitoring(s_currentContext);
        (s_currentContext, s_pausedContext) = (context, null);
        (s_currentIndex, s_lastFrameTime) = (0, -1);
        FrameLoop.Add(FrameStep.BeforeUpdate, 0, OnBeforeUpdate);
    }

    /// <summary>Reports the stay if it was long enough to be meaningful. Reports are rate-limited.</summary>
    public static void EndMonitoring(string context)
    {
        if (string.IsNullOrEmpty(context) || context != s_currentContext)
        {
            Log.Exception(new InvalidOperationException(
                $"Tried to end perf. monitoring with invalid context. ({s_currentContext} -> {context})"));
            return;
        }

        FrameLoop.Remove(FrameStep.BeforeUpdate, OnBeforeUpdate);
        s_currentContext = null;
        double now = Time.SinceStart;
        if (s_currentIndex < MinSampleCount || now - s_lastSendTime <= ThrottleSeconds) return;
        s_lastSendTime = now;
        var samples = s_fpsSamples.AsSpan(0, Math.Min(s_currentIndex, MaxSampleCount));
        TalvenAnalytics.SendEvent(new AppPerformanceAnalyticsEvent(context, samples));
    }

    public static void PauseMonitoring()
    {
        if (s_currentContext is not { } context) return;
        EndMonitoring(context);
        s_pausedContext = context;
    }

    public static void ResumeMonitoring()
    {
        if (s_currentContext == null && s_pausedContext != null) StartMonitoring(s_pausedContext);
    }

    /// <summary>
    /// Counts the pictures that the player sees, not the frames between them, which only catch up with the clock. A window without
    /// focus shows few.
    /// </summary>
    static void OnBeforeUpdate()
    {
        if (!App.HasFocus) s_lastFrameTime = -1;
        if (!App.HasFocus || !FrameLoop.IsDrawing) return;
        double now = Time.SinceStart, seconds = now - s_lastFrameTime;
        bool isFirst = s_lastFrameTime < 0;
        s_lastFrameTime = now;
        if (isFirst || seconds <= 0) return;
        s_fpsSamples[s_currentIndex++ % MaxSampleCount] = (ushort)Math.Min(Math.Round(1 / seconds), ushort.MaxValue);
    }
}
