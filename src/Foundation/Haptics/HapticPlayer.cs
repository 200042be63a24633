using Engine.Loop;

namespace Foundation.Haptics;

/// <summary>
/// Plays haptics, on threads that sleep from segment to segment. Timelines can overlap; only <see cref="StopAll"/> cuts them
/// short.
/// </summary>
public static class HapticPlayer
{
    /// <summary>Seconds that a timeline is felt beyond its last event.</summary>
    const double TailSeconds = 0.25;

    /// <summary>The deepest nesting of timelines that is played.</summary>
    const int MaxDepth = 2;

    /// <summary>One thread at a time talks to the motor.</summary>
    static readonly Lock s_lock = new();

    static CancellationTokenSource s_stopSource = new();
    static double s_timelineEndRealtime;
    static int s_lastTimelineStartFrame = -1;

    static HapticPlayer() => FreshStart.Add(Reset);

    public static bool Enabled => TalvenVibration.CanVibrate();

    /// <summary>Whether something begun before this frame can still be felt.</summary>
    public static bool IsEarlierTimelineStillPlaying =>
        Time.Frame != s_lastTimelineStartFrame && Time.SinceStart < s_timelineEndRealtime;

    /// <param name="timelineAsset">Dropped if it has just been played.</param>
    /// <param name="intensity">1 is as authored.</param>
    public static void PlayTimeline(HapticTimelineAsset timelineAsset, float intensity)
    {
        if (!timelineAsset.CanPlay) return;
        if (ApplicationUtility.IsIOS && timelineAsset.TryInitialize())
            NativePlugins.Haptics?.Register(timelineAsset.Timeline.Render);
        timelineAsset.MarkPlayed();
        PlayTimeline(timelineAsset.Timeline, intensity);
    }

    public static void PlayTimeline(HapticTimeline timeline, float intensity)
    {
        TrackTimelineWindow(timeline);
        // Without a motor nothing needs to be rendered either.
        if (Enabled) PlayRender(timeline.Render, intensity);
    }

    public static void PlayRender(HapticTimelineRender? render, float intensity)
    {
        if (render is not { IsValid: true }) Log.Error("HapticPlayer.PlayRender: render is null or invalid");
        else if (ApplicationUtility.IsIOS) PlayAhap(render.AhapNames, intensity);
        else PlayWaveform(render.Waveforms, intensity);
    }

    /// <summary>All start together.</summary>
    public static void PlayWaveform(List<HapticAndroidWaveform>? waveforms, float intensity)
    {
        if (waveforms is not { Count: > 0 })
        {
            Log.Error($"HapticPlayer.PlayWaveform: waveforms is null or empty: null={waveforms == null}");
            return;
        }

        foreach (var waveform in waveforms) PlayWaveform(waveform, intensity);
    }

    public static void PlayWaveform(HapticAndroidWaveform? waveform, float intensity)
    {
        if (!Enabled) return;
        if (waveform != null) PlayWaveform(waveform.Timings, waveform.Amplitudes, intensity);
        else Log.Error("HapticPlayer.PlayWaveform: waveform is null");
    }

    public static void PlayWaveform(long[] timings, int[] amplitudes, float intensity)
    {
        var exit = App.ExitToken;
        var stop = s_stopSource.Token;

        // A dedicated thread, since it sleeps most of the time, which a pool thread shouldn't.
        Task.Factory.StartNew(
            () => PlaySegments(timings, amplitudes, intensity, exit, stop),
            exit, TaskCreationOptions.LongRunning, TaskScheduler.Default);
    }

    /// <summary>Each starts a frame after the one before.</summary>
    public static void PlayAhap(List<string> ahapNames, float intensity) => PlayAhapsInternalAsync(ahapNames, intensity).Forget();

    /// <param name="ahapName">Of a document that the haptic engine was given.</param>
    /// <param name="intensity">1 is as written.</param>
    public static void PlayAhap(string ahapName, float intensity)
    {
        if (Enabled && ahapName.Length > 0) NativePlugins.Haptics?.Play(ahapName, intensity);
    }

    public static void StopAll()
    {
        // Whatever starts from now on must not be stopped, too.
        var stopped = s_stopSource;
        s_stopSource = new CancellationTokenSource();
        stopped.Cancel();
        s_timelineEndRealtime = 0;
        if (ApplicationUtility.IsIOS) NativePlugins.Haptics?.Stop();
        else TalvenAndroidVibration.Cancel();
    }

    public static void Click()
    {
        if (!ApplicationUtility.IsIOS) TalvenAndroidVibration.Click();
        else if (Enabled) NativePlugins.Haptics?.Click();
    }

    static async Promise PlayAhapsInternalAsync(List<string> ahapNames, float intensity)
    {
        var stop = s_stopSource.Token;
        for (int i = 0; i < ahapNames.Count && !stop.IsCancellationRequested; i++)
        {
            PlayAhap(ahapNames[i], intensity);
            if (i + 1 < ahapNames.Count) await Promise.Yield();
        }
    }

    static void PlaySegments(long[] timings, int[] amplitudes, float intensity, CancellationToken exit, CancellationToken stop)
    {
        for (int i = 0; i < timings.Length && !exit.IsCancellationRequested && !stop.IsCancellationRequested; i++)
        {
            int length = (int)Math.Clamp(timings[i], 0, int.MaxValue);
            int amplitude = intensity >= 1 ? amplitudes[i] : Math.Clamp((int)MathF.Round(intensity * amplitudes[i]), 0, 255);
            if (amplitude > 0)
            {
                lock (s_lock) TalvenAndroidVibration.VibrateDirect(length, amplitude);
            }

            stop.WaitHandle.WaitOne(length);
        }
    }

    static void TrackTimelineWindow(HapticTimeline timeline)
    {
        s_timelineEndRealtime = Math.Max(
            s_timelineEndRealtime, Time.SinceStart + TimelineDurationSeconds(timeline, 0) + TailSeconds);
        s_lastTimelineStartFrame = Time.Frame;
    }

    static float TimelineDurationSeconds(HapticTimeline timeline, int depth)
    {
        if (depth > MaxDepth) return 0;
        float end = 0;
        foreach (var e in timeline.Events) end = Math.Max(end, e.Time + DurationOf(e, depth));
        return end * timeline.TimeScale;
    }

    static float DurationOf(HapticEvent e, int depth) =>
        e.IsContinuous || e.IsTransientSeries ? e.Duration
        : e.IsSubTimeline && e.SubHapticAsset != null ? TimelineDurationSeconds(e.SubHapticAsset.Timeline, depth + 1)
        : 0;

    static void Reset()
    {
        StopAll();
        s_lastTimelineStartFrame = -1;
    }
}
