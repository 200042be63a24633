using Engine.Device;
using Engine.Loop;
using Foundation.Timing;

namespace Foundation.Haptics;

/// <summary>
/// Drives the vibration motor. One that can't vary its strength plays nothing but presets, by values of their own: at full
/// strength, a timeline's light taps would be too harsh.
/// </summary>
public static partial class TalvenAndroidVibration
{
    /// <summary>The motor has to come to rest: only every other frame may start it.</summary>
    const int CooldownFrameCount = 1;

    static int s_lastVibrationFrame;
    static bool s_isEnabled;

    static TalvenAndroidVibration()
    {
        FreshStart.Add(Reset);
        Reset();
    }

    public static bool HasVibrator => Platform.Vibrator.IsPresent;

    public static bool HasAmplitudeControl => Platform.Vibrator.HasAmplitudeControl;

    static bool MayRun => s_isEnabled && HasVibrator;

    public static bool CanVibrate() => MayRun && HasAmplitudeControl;

    public static void SetEnabled(bool enabled) => s_isEnabled = enabled;

    /// <param name="milliseconds">How long.</param>
    /// <param name="amplitude">From 0 to 255.</param>
    public static void Vibrate(int milliseconds, int amplitude)
    {
        if (CanVibrate() && IsOffCooldown()) VibrateDirect(milliseconds, amplitude);
    }

    /// <summary>Bypasses the settings and the cooldown. May be called from any thread.</summary>
    public static void VibrateDirect(int milliseconds, int amplitude) => Platform.Vibrator.Vibrate(milliseconds, amplitude);

    public static void Click() => Vibrate(20, 90);

    public static void Cancel() => Platform.Vibrator.Cancel();

    /// <summary>For motors without amplitude control.</summary>
    static void VibrateFully(int milliseconds)
    {
        if (MayRun && IsOffCooldown()) VibrateDirect(milliseconds, 1);
    }

    static bool IsOffCooldown()
    {
        int frame = TimeUtility.FrameCount;
        if (s_lastVibrationFrame + CooldownFrameCount >= frame) return false;
        s_lastVibrationFrame = frame;
        return true;
    }

    static void Reset() => (s_lastVibrationFrame, s_isEnabled) = (-1, true);
}
