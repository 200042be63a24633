using System.Globalization;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Keeps the picture smooth on slow machines: while frames take too long, physics takes longer steps and solves them less
/// precisely. Its changes are global, and are restored when it stops.
/// </summary>
public sealed class PhysicsPerformanceManager : Component
{
    const string EnabledConfigKey = "dynamic_physics_quality_enabled_v2_android";
    const uint AnyRepo = ConfigFlags.Persistent | ConfigFlags.Sync;

    /// <summary>Frame times are clamped to this, so that a single hitch has little weight.</summary>
    const float MaxSampleDelta = 0.05f;

    const int DefaultFrameRate = 60;

    /// <summary>A frame that is a little late still gets all its steps.</summary>
    const float MaximumDeltaHeadroom = 0.002f;

    static bool s_disabledByConfig;
    static readonly List<Rigidbody> s_bodies = [];

    /// <summary>The settings in use; the others belong to platforms that the game doesn't run on.</summary>
    [Authored] PlatformSettings m_android = new();

    [Authored] PlatformSettings m_ios = new();

    /// <summary>From 1, the project's full physics quality, down to 0.</summary>
    float m_quality = 1;

    float m_badTime;
    float m_goodTime;

    /// <summary>What is left of the grace at a level's start.</summary>
    float m_levelStartTime;

    bool m_initialized;
    int m_maxIterations, m_maxVelocityIterations;

    /// <summary>Every frame, and when the component starts or stops to work.</summary>
    public static event Action? LiveValuesChanged;

    public static PhysicsPerformanceManager? Instance { get; private set; }

    /// <summary>Debug override: enabled regardless of the remote setting.</summary>
    public static bool AdminForceEnabled { get; set; }

    public static float TargetFrameTime => 1f / (Time.TargetFrameRate < 1 ? DefaultFrameRate : Time.TargetFrameRate);

    public float QualityNormalized => s_disabledByConfig && !AdminForceEnabled ? 1 : m_quality;

    public bool IsDegraded => QualityNormalized < 0.999f;

    PlatformSettings S => m_android;

    /// <summary>The project's physics timestep, in seconds.</summary>
    public float BaseFixedDeltaTime { get; private set; }

    public static float CurrentFixedDeltaTime => Time.PhysicsStep;

    /// <summary>For the developers' panel.</summary>
    public string DebugState => string.Create(CultureInfo.InvariantCulture,
        $"q={m_quality:F2} h={Time.PhysicsStep * 1000:F1}ms solver={Physics.SolverIterations}/{Physics.VelocitySolverIterations} "
        + $"maxDelta={Time.MaxDelta * 1000:F1}ms bad={m_badTime:F2}s good={m_goodTime:F2}s");

    /// <summary>
    /// Longer frames are run in parts. A frame of 1/60 s is never too long: after a win, which is shown at up to 120 frames a second, the
    /// menu runs at 60 again.
    /// </summary>
    public static void LimitFrames() => Time.MaxDelta =
        MathF.Max(Time.PhysicsStep, MathF.Max(TargetFrameTime, 1f / DefaultFrameRate) * Time.Scale + MaximumDeltaHeadroom);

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

    public override void OnLateUpdate() => Listeners.Notify(LiveValuesChanged);

    public override void OnDisable()
    {
        Config.RemoveListener<bool>(EnabledConfigKey, FollowConfig);
        (m_quality, m_levelStartTime) = (1, 0);
        ResetSampling();
        Apply();
        Listeners.Notify(LiveValuesChanged);
    }

    public override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        Listeners.Notify(LiveValuesChanged);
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

    void CaptureBase()
    {
        if (m_initialized) return;
        m_initialized = true;
        BaseFixedDeltaTime = Time.PhysicsStep;
        (m_maxIterations, m_maxVelocityIterations) = (Physics.SolverIterations, Physics.VelocitySolverIterations);
    }

    void Apply()
    {
        float slowStep = MathF.Max(BaseFixedDeltaTime, 1 / MathF.Max(S.MinPhysicsStepHz, 1));
        Time.PhysicsStep = slowStep + m_quality * (BaseFixedDeltaTime - slowStep);
        int grace = m_levelStartTime > S.LevelStartGraceSeconds ? 2 : m_levelStartTime > 0 ? 1 : 0;
        SetIterations(
            Count(grace, S.MinSolverIterations, m_maxIterations),
            Count(grace, S.MinVelocitySolverIterations, m_maxVelocityIterations));
        LimitFrames();
    }

    /// <summary>The iteration count for the current quality.</summary>
    /// <param name="grace">At the start of a level a whole multiple of the most.</param>
    int Count(int grace, int min, int max)
    {
        if (grace > 0) return grace * max;
        int low = Math.Max(1, Math.Min(min, max));
        return (int)MathF.Round(low + (max - low) * m_quality);
    }

    /// <summary>Bodies with their own iteration counts keep them.</summary>
    static void SetIterations(int iterations, int velocityIterations)
    {
        var (old, oldVelocity) = (Physics.SolverIterations, Physics.VelocitySolverIterations);
        if (iterations == old && velocityIterations == oldVelocity) return;
        (Physics.SolverIterations, Physics.VelocitySolverIterations) = (iterations, velocityIterations);
        foreach (var scene in Scenes.All)
        {
            foreach (var root in scene.Roots) root.GetAllBelow(s_bodies, includeInactive: true);
        }

        foreach (var body in s_bodies)
        {
            if (body.SolverIterations == old) body.SolverIterations = iterations;
            if (body.VelocitySolverIterations == oldVelocity) body.VelocitySolverIterations = velocityIterations;
        }

        s_bodies.Clear();
    }
}

/// <summary>When, and how far, physics is reduced to keep the frame rate.</summary>
public sealed class PlatformSettings
{
    /// <summary>A frame is bad if it takes longer than its budget times this.</summary>
    [Authored] public float BadFrameFactor { get; set; } = 1.15f;

    /// <summary>A frame is good if it takes less than its budget times this.</summary>
    [Authored] public float GoodFrameFactor { get; set; } = 1.05f;

    /// <summary>Seconds of bad frames before the quality falls.</summary>
    [Authored] public float DegradeDelaySeconds { get; set; } = 0.125f;

    /// <summary>Seconds of good frames before it rises.</summary>
    [Authored] public float RestoreDelaySeconds { get; set; } = 1;

    /// <summary>Seconds that the whole fall takes.</summary>
    [Authored] public float DegradeSeconds { get; set; } = 0.5f;

    [Authored] public float RestoreSeconds { get; set; } = 2;

    /// <summary>A level starts with twice this time at full quality, whatever the frames.</summary>
    [Authored] public float LevelStartGraceSeconds { get; set; } = 1;

    /// <summary>Steps a second at the lowest quality.</summary>
    [Authored] public float MinPhysicsStepHz { get; set; } = 50;

    [Authored] public int MinSolverIterations { get; set; } = 12;

    [Authored] public int MinVelocitySolverIterations { get; set; } = 3;
}
