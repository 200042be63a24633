/*
 * Sets the game's target frame rate and draw interval from the highest mode among the held
 * requests. Callers add a request and get a handle that removes it again; a touch holds a request
 * of its own. In each frame OnLateUpdate looks at the device and the touches, then picks the mode,
 * and the rates are written again only when the mode or the device has changed. A disabled service
 * keeps the rate that OnCreate applied.
 */
using Engine.Drawing;
using Engine.Input;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation.Rendering;

/// <summary>
/// Saves power while little moves. Screens and animations hold frame rate requests; the highest request counts.
/// </summary>
public sealed class AdaptiveFPSService : Service<AdaptiveFPSService>
{
    /// <summary>Seconds between looks at the display and the battery saver, which may change.</summary>
    const float DeviceCheckInterval = 2;

    /// <summary>
    /// Counts up before use, so ids start at 1 and the default handle, with id 0, matches no
    /// request.
    /// </summary>
    static int s_lastId;

    [Authored] bool m_enabled = true;
    [Authored] bool m_logRequesterActivity = true;

    /// <summary>Seconds for which the frame rate stays high after a touch.</summary>
    [Authored] float m_mouseDownHighFPSDuration = 1;

    /// <summary>What counts until the first frame.</summary>
    [Authored] FPSMode m_defaultFPSMode = FPSMode.Medium;

    readonly List<Request> m_requests = new(32);
    FPSMode m_currentMode;
    FPSRequestHandle m_touchRequest;
    float m_touchEnd;
    float m_refreshRate;
    float m_lastDeviceCheck;
    bool m_deviceIsInLowPowerMode;

    public bool DynamicFPSEnabled => m_enabled;

    public override void OnCreate()
    {
        base.OnCreate();
        m_requests.Clear();
        m_currentMode = m_defaultFPSMode;
        // The rates depend on the refresh rate and the battery saver, so both are read before the
        // first state is worked out.
        CheckDevice();
        Apply(GetStateForMode(m_currentMode));
    }

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!m_enabled) return;
        FollowDevice();
        FollowTouch();
        // No requests means Medium, so this gives Low only while requests exist and all of them
        // ask for Low.
        var mode = m_requests.Count == 0 ? FPSMode.Medium : HighestRequest();
        if (mode == m_currentMode) return;
        m_currentMode = mode;
        var state = GetStateForMode(mode);
        if (m_logRequesterActivity) Log.Message($"[AdaptiveFPSService] Switching to {mode} FPS mode (target: {state} FPS)");
        Apply(state);
    }

    /// <summary>A disabled service gives an empty handle.</summary>
    public FPSRequestHandle AddFPSRequester(object requester, FPSMode requestedMode, bool log = true)
    {
        if (!m_enabled) return default;
        if (log && m_logRequesterActivity)
            Log.Message(
                $"[AdaptiveFPSService] Adding FPS requester: {requester}, requested mode: {requestedMode} ({WriteRequesters()})");
        m_requests.Add(new Request(requester, requestedMode, ++s_lastId));
        return new FPSRequestHandle(s_lastId);
    }

    public void RemoveFPSRequester(FPSRequestHandle handle, bool log = true)
    {
        if (!m_enabled) return;
        int index = IndexOf(handle);
        if (index < 0)
        {
            // Removing a handle twice ends here with a logged error; FPSRequestHandle.Dispose
            // checks the handle first and stays quiet.
            Log.Exception(new InvalidOperationException("[AdaptiveFPSService] Invalid FPSRequestHandle"));
            return;
        }

        var request = m_requests[index];
        m_requests.RemoveAt(index);
        if (log && m_logRequesterActivity)
            Log.Message(
                $"[AdaptiveFPSService] Removing FPS requester: {request.Requester}, id: {request.Id} ({WriteRequesters()})");
    }

    public async Promise AddFPSRequesterAsync(object requester, FPSMode requestedMode, float removeAfterSeconds)
    {
        if (!m_enabled) return;
        var handle = AddFPSRequester(requester, requestedMode);
        await Promise.Wait(removeAfterSeconds);
        RemoveFPSRequester(handle);
    }

    public bool IsValidHandle(FPSRequestHandle handle) => IndexOf(handle) >= 0;

    /// <summary>The rates for this machine and its display.</summary>
    public RenderingState GetStateForMode(FPSMode mode)
    {
        // Drawing every second frame of 30 gives 15 drawn frames a second, whatever the platform.
        if (mode == FPSMode.Low) return new RenderingState(30, RenderInterval: 2);
        return new RenderingState(
            ApplicationUtility.IsIOS ? RateOnIOS(mode) : NativePlugins.Power != null ? RateOnPhone(mode) : RateOnDesktop(mode));
    }

    static void Apply(RenderingState state)
    {
        ApplicationUtility.TargetFrameRate = state.FPS;
        GameWindow.DrawInterval = state.RenderInterval;
    }

    void FollowTouch()
    {
        if (PlayerInput.Touches.Length > 0)
        {
            // Pushed forward in each frame with a touch: with the default of 1 second, a finger
            // lifted at 10.0 keeps the rate high until 11.0.
            m_touchEnd = TimeUtility.Time + m_mouseDownHighFPSDuration;
            if (m_touchRequest == default) m_touchRequest = AddFPSRequester("Mouse Down Requester", FPSMode.High, log: false);
        }
        else if (m_touchRequest != default && m_touchEnd <= TimeUtility.Time)
        {
            RemoveFPSRequester(m_touchRequest, log: false);
            m_touchRequest = default;
        }
    }

    FPSMode HighestRequest()
    {
        // Modes compare by their enum values, so a new mode must keep the order from low to high
        // power use.
        var highest = FPSMode.Low;
        foreach (var request in m_requests)
        {
            if (request.Mode > highest) highest = request.Mode;
        }

        return highest;
    }

    int IndexOf(FPSRequestHandle handle)
    {
        for (int i = 0; i < m_requests.Count; i++)
        {
            if (m_requests[i].Id == handle.Id) return i;
        }

        return -1;
    }

    string WriteRequesters() => string.Join(", ", m_requests);

    static int RateOnIOS(FPSMode mode) =>
        mode == FPSMode.UltraHigh || (mode == FPSMode.High && ApplicationUtility.IsIPadPro) ? 120 : 60;

    int RateOnPhone(FPSMode mode)
    {
        // A 90 Hz display can show 90 evenly, or 45 by holding each frame twice, which the battery
        // saver gets. At 60 or 120 Hz the steady rate is 60.
        int steady = m_refreshRate is < 80 or >= 100 ? 60 : m_deviceIsInLowPowerMode ? 45 : 90;
        // With the battery saver on, UltraHigh gets no more than the other modes. Without it, a
        // 120 Hz display gives 90 for UltraHigh but 60 for Medium and High.
        if (mode != FPSMode.UltraHigh || m_deviceIsInLowPowerMode) return steady;
        return m_refreshRate >= 80 ? 90 : 60;
    }

    int RateOnDesktop(FPSMode mode) =>
        mode != FPSMode.UltraHigh ? 60 : m_refreshRate >= 120 ? 120 : m_refreshRate >= 90 ? 90 : 60;

    void FollowDevice()
    {
        if (TimeUtility.Time - m_lastDeviceCheck < DeviceCheckInterval) return;
        m_lastDeviceCheck = TimeUtility.Time;
        // The mode may be the same while its rate has changed, and OnLateUpdate itself applies a
        // state only for a new mode.
        if (CheckDevice()) Apply(GetStateForMode(m_currentMode));
    }

    /// <returns>Whether anything changed that matters.</returns>
    bool CheckDevice()
    {
        bool savesPower = IsSavingPower();
        // Compares with the last stored rate, so tiny wobbles in the reported rate cause no new
        // state, while a slow drift counts once it adds up to 0.1 Hz.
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
            return false;
        }
    }

    readonly record struct Request(object Requester, FPSMode Mode, int Id)
    {
        /// <summary>
        /// Appears in the logs as, for example, {Menu-High-7}.
        /// </summary>
        public override string ToString() => $"{{{Requester}-{Mode}-{Id}}}";
    }
}

/// <param name="FPS">Frames a second.</param>
/// <param name="RenderInterval">Only every nth frame is drawn.</param>
public readonly record struct RenderingState(int FPS, int RenderInterval = 1)
{
    public override string ToString() => $"{{FPS: {FPS}, RenderInterval: {RenderInterval}}}";
}
