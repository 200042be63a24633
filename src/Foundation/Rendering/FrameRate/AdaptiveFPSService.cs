using Engine.Drawing;
using Engine.Input;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation.Rendering;

/// <summary>
/// Saves power while little moves. Screens and animations hold frame rate requests; the highest request counts.
/// </summary>
public sealed partial class AdaptiveFPSService : Service<AdaptiveFPSService>
{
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

    public bool DynamicFPSEnabled => m_enabled;

    public override void OnCreate()
    {
        base.OnCreate();
        m_requests.Clear();
        m_currentMode = m_defaultFPSMode;
        CheckDevice();
        Apply(GetStateForMode(m_currentMode));
    }

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!m_enabled) return;
        FollowDevice();
        FollowTouch();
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

    static void Apply(RenderingState state)
    {
        ApplicationUtility.TargetFrameRate = state.FPS;
        GameWindow.DrawInterval = state.RenderInterval;
    }

    void FollowTouch()
    {
        if (PlayerInput.Touches.Length > 0)
        {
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

    readonly record struct Request(object Requester, FPSMode Mode, int Id)
    {
        public override string ToString() => $"{{{Requester}-{Mode}-{Id}}}";
    }
}
