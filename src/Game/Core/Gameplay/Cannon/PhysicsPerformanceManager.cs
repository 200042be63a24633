using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Keeps the picture smooth on slow machines: while frames take too long, physics takes longer steps and solves them less
/// precisely. Its changes are global, and are restored when it stops.
/// </summary>
public sealed partial class PhysicsPerformanceManager : Component
{
    const string EnabledConfigKey = "dynamic_physics_quality_enabled_v2_android";
    const uint AnyRepo = ConfigFlags.Persistent | ConfigFlags.Sync;

    /// <summary>Frame times are clamped to this, so that a single hitch has little weight.</summary>
    const float MaxSampleDelta = 0.05f;

    const int DefaultFrameRate = 60;

    /// <summary>The settings in use; the others belong to platforms that the game doesn't run on.</summary>
    [Authored] PlatformSettings m_android = new();

    [Authored] PlatformSettings m_ios = new();

    /// <summary>From 1, the project's full physics quality, down to 0.</summary>
    float m_quality = 1;

    float m_badTime;
    float m_goodTime;

    /// <summary>What is left of the grace at a level's start.</summary>
    float m_levelStartTime;

    static bool s_disabledByConfig;

    static PhysicsPerformanceManager() => FreshStart.Add(ResetStatics);

    /// <summary>Every frame, and when the component starts or stops to work.</summary>
    public static event Action? LiveValuesChanged;

    public static PhysicsPerformanceManager? Instance { get; private set; }

    /// <summary>Debug override: enabled regardless of the remote setting.</summary>
    public static bool AdminForceEnabled { get; set; }

    public static float TargetFrameTime => 1f / (Time.TargetFrameRate < 1 ? DefaultFrameRate : Time.TargetFrameRate);

    public float QualityNormalized => s_disabledByConfig && !AdminForceEnabled ? 1 : m_quality;

    public bool IsDegraded => QualityNormalized < 0.999f;

    PlatformSettings S => m_android;

    /// <summary>Called when the program starts.</summary>
    public static void ResetStatics()
    {
        Instance = null;
        s_disabledByConfig = AdminForceEnabled = false;
        LiveValuesChanged = null;
    }

    public static void NotifyLevelStart()
    {
        if (Instance != null && Instance.IsActiveAndEnabled) Instance.BeginLevel();
    }

    public override void OnEnable()
    {
        CaptureBase();
        Instance = this;
        if (!AdminForceEnabled && (s_disabledByConfig || !Config.Get(EnabledConfigKey, true, AnyRepo)))
        {
            DisableFromConfig();
            return;
        }

        Config.AddListener<bool>(EnabledConfigKey, FollowConfig, invokeImmediately: false);
        BeginLevel();
    }

    public override void OnUpdate()
    {
        float delta = Time.UnscaledDelta;
        float sample = MathF.Min(delta, MaxSampleDelta);
        bool isRunning = delta > 0 && Time.Scale > 0;
        if (isRunning && m_levelStartTime > 0) m_levelStartTime = MathF.Max(m_levelStartTime - sample, 0);
        Apply();
        if (isRunning && m_levelStartTime <= 0) Judge(delta, sample);
    }

    public override void OnLateUpdate() => LiveValuesChanged?.Invoke();

    public override void OnDisable()
    {
        Config.RemoveListener<bool>(EnabledConfigKey, FollowConfig);
        (m_quality, m_levelStartTime) = (1, 0);
        ResetSampling();
        Apply();
        LiveValuesChanged?.Invoke();
    }

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        LiveValuesChanged?.Invoke();
    }

    /// <summary>The long frame around a pause says nothing about the machine.</summary>
    public override void OnPause(bool isPaused)
    {
        ResetSampling();
        if (isPaused) AppPerformanceMonitor.PauseMonitoring();
        else AppPerformanceMonitor.ResumeMonitoring();
    }

    public override void OnFocus(bool hasFocus) => ResetSampling();

    /// <summary>A level starts at full quality, with a grace period before frame times are judged.</summary>
    public void BeginLevel()
    {
        m_quality = 1;
        ResetSampling();
        m_levelStartTime = 2 * S.LevelStartGraceSeconds;
        Apply();
    }

    public void ResetSampling() => m_badTime = m_goodTime = 0;

    void Judge(float delta, float sample)
    {
        if (delta > TargetFrameTime * S.BadFrameFactor)
        {
            m_goodTime = 0;
            m_badTime = MathF.Min(m_badTime + sample, S.DegradeDelaySeconds);
            if (m_badTime >= S.DegradeDelaySeconds) SetQuality(m_quality - sample / MathF.Max(S.DegradeSeconds, 0.01f));
            return;
        }

        m_badTime = MathF.Max(m_badTime - sample, 0);
        if (delta >= TargetFrameTime * S.GoodFrameFactor) return;
        m_goodTime = MathF.Min(m_goodTime + sample, S.RestoreDelaySeconds);
        if (m_goodTime >= S.RestoreDelaySeconds) SetQuality(m_quality + sample / MathF.Max(S.RestoreSeconds, 0.01f));
    }

    void SetQuality(float quality)
    {
        quality = Math.Clamp(quality, 0, 1);
        if (Mathx.Approximately(quality, m_quality)) return;
        m_quality = quality;
        Apply();
    }

    void FollowConfig(bool before, bool enabled)
    {
        if (!enabled) DisableFromConfig();
    }

    /// <summary>Disables it permanently, unless the debug override is on.</summary>
    void DisableFromConfig()
    {
        if (AdminForceEnabled) return;
        bool isFirst = !s_disabledByConfig;
        s_disabledByConfig = true;
        Enabled = false;
        if (isFirst) Log.Message($"[PhysicsPerformanceManager] Disabled by {EnabledConfigKey}=false; restored Splash defaults.");
    }
}
