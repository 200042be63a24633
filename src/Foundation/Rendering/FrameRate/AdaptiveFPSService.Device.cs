/*
 * Turns a frame rate mode into a target rate and a draw interval, choosing by platform and by the
 * refresh rate and battery saver state last stored in the fields here. FollowDevice lets
 * CheckDevice renew those fields every two seconds at most, and applies the current mode again
 * when one of them has changed. The fields are zero and false until the first check, so
 * CheckDevice has to run before a state is asked for.
 */
using Engine.Input;
using Foundation.Timing;

namespace Foundation.Rendering;

/// <summary>Maps the frame rate modes to rates for this machine and its display.</summary>
public sealed partial class AdaptiveFPSService
{
    /// <summary>Seconds between looks at the display and the battery saver, which may change.</summary>
    const float DeviceCheckInterval = 2;

    float m_refreshRate;
    float m_lastDeviceCheck;
    bool m_deviceIsInLowPowerMode;

    public RenderingState GetStateForMode(FPSMode mode)
    {
        if (mode == FPSMode.Low) return new RenderingState(30, RenderInterval: 2);
        return new RenderingState(
            ApplicationUtility.IsIOS ? RateOnIOS(mode) : NativePlugins.Power != null ? RateOnPhone(mode) : RateOnDesktop(mode));
    }

    static int RateOnIOS(FPSMode mode) =>
        mode == FPSMode.UltraHigh || (mode == FPSMode.High && ApplicationUtility.IsIPadPro) ? 120 : 60;

    int RateOnPhone(FPSMode mode)
    {
        // Goes above 60 only for displays from 80 up to, but not including, 100 Hz: 90 Hz gives
        // 90, or 45 with the battery saver, while 120 Hz gives 60 either way.
        int steady = m_refreshRate is < 80 or >= 100 ? 60 : m_deviceIsInLowPowerMode ? 45 : 90;
        if (mode != FPSMode.UltraHigh || m_deviceIsInLowPowerMode) return steady;
        return m_refreshRate >= 80 ? 90 : 60;
    }

    int RateOnDesktop(FPSMode mode) =>
        mode != FPSMode.UltraHigh ? 60 : m_refreshRate >= 120 ? 120 : m_refreshRate >= 90 ? 90 : 60;

    void FollowDevice()
    {
        if (TimeUtility.Time - m_lastDeviceCheck < DeviceCheckInterval) return;
        m_lastDeviceCheck = TimeUtility.Time;
        if (CheckDevice()) Apply(GetStateForMode(m_currentMode));
    }

    /// <returns>Whether anything changed that matters.</returns>
    bool CheckDevice()
    {
        bool savesPower = IsSavingPower();
        if (savesPower == m_deviceIsInLowPowerMode && MathF.Abs(Screen.RefreshRate - m_refreshRate) < 0.1f) return false;
        if (savesPower != m_deviceIsInLowPowerMode && m_logRequesterActivity)
            Log.Message("[AdaptiveFPSService] Device power state changed: " + (savesPower ? "Low Power Mode" : "Normal Mode"));
        (m_deviceIsInLowPowerMode, m_refreshRate) = (savesPower, Screen.RefreshRate);
        return true;
    }

    bool IsSavingPower()
    {
        try
        {
            return !ApplicationUtility.IsIOS && NativePlugins.Power is { IsPowerSaveMode: true };
        }
        catch (Exception e)
        {
            Log.Warning("[AdaptiveFPSService] Battery saver check failed: " + e.Message);
            // A failed check counts as no battery saver, so the rates stay those of normal mode.
            return false;
        }
    }
}
