using Engine.Maths;
using Foundation.Timing;

namespace Foundation.Haptics;

/// <summary>Plays short vibrations: once, at a fixed interval, or at intervals that follow a curve.</summary>
public static class TalvenVibration
{
    /// <summary>Milliseconds between pulses that feel continuous, like steps, and separate.</summary>
    public const int TICK_INTERVAL = 65;
    public const int MID_INTERVAL = 110;
    public const int LONG_INTERVAL = 250;

    public enum RepeatMode
    {
        None,
        FixedCount,
        IntervalCurve,
    }

    static bool IsIOS => ApplicationUtility.IsIOS;

    public static bool CanVibrate() => IsIOS ? TalvenIOSVibration.CanVibrate() : TalvenAndroidVibration.CanVibrate();

    public static void SetEnabled(bool enabled)
    {
        if (IsIOS) TalvenIOSVibration.SetEnabled(enabled);
        else TalvenAndroidVibration.SetEnabled(enabled);
    }

    public static void Vibrate(VibrationPreset? preset)
    {
        if (preset == null) return;
        preset = preset.Resolve();
        switch (preset.RepeatMode)
        {
            case RepeatMode.None: VibrateSingle(preset); break;
            case RepeatMode.FixedCount: VibrateRepeating(preset, preset.FixedCount, preset.FixedCountIntervalMs); break;
            case RepeatMode.IntervalCurve:
                VibrateRepeatingCurve(preset, preset.IntervalCurve, preset.IntervalCurveDefaultDurationMs);
                break;
            default: throw new ArgumentOutOfRangeException(nameof(preset), $"Unknown repeat mode: {preset.RepeatMode:G}");
        }
    }

    public static void VibrateSingle(VibrationPreset preset)
    {
        if (IsIOS) TalvenIOSVibration.Vibrate(preset);
        else TalvenAndroidVibration.Vibrate(preset);
    }

    /// <param name="preset">What to play.</param>
    /// <param name="repeatCount">How often in all; at least once.</param>
    /// <param name="intervalMs">From one play to the next.</param>
    public static void VibrateRepeating(VibrationPreset preset, int repeatCount, int intervalMs)
    {
        preset = preset.Resolve();
        VibrateSingle(preset);
        if (repeatCount <= 1) return;
        var context = new ContextParams(preset) { IntValue = repeatCount - 1 };
        context.SetRawData(intervalMs);
        DI.Resolve<TimedScheduler>().ScheduleOffset(context, intervalMs, PlayNext);
    }

    /// <param name="preset">What to play.</param>
    /// <param name="intervalCurve">Milliseconds to the next play over the time of the run, from 0 to 1.</param>
    /// <param name="durationMs">After it one more play ends the run.</param>
    public static void VibrateRepeatingCurve(VibrationPreset preset, Curve intervalCurve, int durationMs)
    {
        preset = preset.Resolve();
        VibrateSingle(preset);
        var scheduler = DI.Resolve<TimedScheduler>();
        var context = new ContextParams(preset, intervalCurve);
        context.SetRawData(new CurveRun(scheduler.Now, durationMs));
        scheduler.ScheduleOffset(context, IntervalAt(intervalCurve, 0), PlayNextOfCurve);
    }

    /// <summary>One push between two presets. Scripts don't count.</summary>
    public static void VibrateInterpolate(VibrationPreset? a, VibrationPreset? b, float t)
    {
        if (a == null || b == null) return;
        if (IsIOS) TalvenIOSVibration.VibrateInterpolate(a, b, t);
        else TalvenAndroidVibration.VibrateInterpolate(a, b, t);
    }

    public static void VibrateDebug() => Vibrate(VibrationPreset.DebugPreset);

    static void PlayNext(ref ScheduledEventData data, long now)
    {
        VibrateSingle((VibrationPreset)data.ContextParameters.Context1!);
        if (--data.ContextParameters.IntValue > 0) data.ExecutesAt = now + data.ContextParameters.GetRawData<int>();
    }

    static void PlayNextOfCurve(ref ScheduledEventData data, long now)
    {
        var run = data.ContextParameters.GetRawData<CurveRun>();
        float share = (float)(now - run.Start) / run.DurationMs;
        if (share < 1) data.ExecutesAt = now + IntervalAt((Curve)data.ContextParameters.Context2!, share);
        VibrateSingle((VibrationPreset)data.ContextParameters.Context1!);
    }

    static long IntervalAt(Curve curve, float share) => (long)MathF.Round(curve.Evaluate(share));

    readonly record struct CurveRun(long Start, int DurationMs);
}
