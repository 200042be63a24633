using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;
using Foundation.Cameras;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>Shakes the gameplay camera's rotation when a feedback requests it, and lets its view swell at explosions.</summary>
[ExecutionOrder(-1000)] // others read and set the field of view at rest
public sealed class CameraShake : Component
{
    /// <summary>Seconds; no shake is shorter.</summary>
    const float LeastDuration = 1e-4f;

    /// <summary>In degrees, at strength 1.</summary>
    [Authored] float m_maxAngleDegrees = 1.6f;

    [Authored] float m_duration = 0.25f;

    /// <summary>Frequency of the noise that drives the shake.</summary>
    [Authored] float m_frequency = 26;

    /// <summary>Exponent of the decay: 1 is linear, higher values fall faster at first.</summary>
    [Authored] float m_decayExponent = 2;

    /// <summary>Scales the angle on the platform that the game is tuned for.</summary>
    [Authored] float m_androidMultiplier = 0.85f;

    [Authored] float m_tinyStrength = 1;
    [Authored] float m_mediumStrength = 1.8f;
    [Authored] float m_epicStrength = 3.5f;
    [Authored] float m_tinyDurationMultiplier = 1;
    [Authored] float m_mediumDurationMultiplier = 1.25f;
    [Authored] float m_epicDurationMultiplier = 2;
    [Authored] Curve m_swellCurve = Curve.Smooth((0, 0), (0.25f, 1), (1, 0));
    [Authored] float m_swellDuration = 0.28f;

    /// <summary>The share by which the field of view widens.</summary>
    [Authored] float m_tinySwell = 0.01f, m_mediumSwell = 0.03f, m_epicSwell = 0.06f;

    Quaternion m_rest;
    bool m_active;
    float m_elapsed;
    float m_peakAngle;
    float m_durationScale = 1;
    float m_seedPitch, m_seedYaw;
    Camera? m_camera;
    float m_swell, m_swellElapsed;
    float m_restFieldOfView, m_shownFieldOfView;

    public static CameraShake? Instance { get; private set; }

    public float Duration => MathF.Max(m_duration * m_durationScale, LeastDuration);

    /// <summary>Called once at startup; adds a shake to every gameplay camera from then on.</summary>
    public static void AutoAttach()
    {
        foreach (var scene in Scenes.All) AttachTo(scene);
        Scenes.Loaded -= AttachTo;
        Scenes.Loaded += AttachTo;
    }

    public override void OnCreate() => m_rest = Owner.LocalRotation;

    public override void OnEnable()
    {
        Instance = this;
        Feedback.CameraShakeRequested += Answer;
        Feedback.CameraPunchRequested += Swell;
    }

    public override void OnDisable()
    {
        Feedback.CameraShakeRequested -= Answer;
        Feedback.CameraPunchRequested -= Swell;
        End();
        EndSwell();
        if (ReferenceEquals(Instance, this)) Instance = null;
    }

    public override void OnUpdate() => RestFieldOfView();

    public override void OnLateUpdate()
    {
        ShowSwell();
        if (!m_active) return;
        m_elapsed += Time.UnscaledDelta;
        if (m_elapsed >= Duration)
        {
            End();
            return;
        }

        float angle = CurrentAngle() * (ApplicationUtility.IsAndroid ? m_androidMultiplier : 1);
        float phase = m_elapsed * m_frequency;
        Owner.LocalRotation = m_rest * Angles.FromEuler(Swing(m_seedPitch, phase) * angle, Swing(m_seedYaw, phase) * angle, 0);
    }

    /// <summary>A weaker shake never ends a stronger one.</summary>
    public void Shake(float strengthScale, float durationScale)
    {
        if (!(strengthScale > 0)) return;
        float peak = m_maxAngleDegrees * strengthScale;
        if (m_active && peak < CurrentAngle()) return;
        (m_active, m_elapsed, m_peakAngle) = (true, 0, peak);
        m_durationScale = MathF.Max(durationScale, 0.01f);
        m_seedPitch = Rng.Shared.Value * 1000;
        m_seedYaw = 500 + Rng.Shared.Value * 1000;
    }

    /// <summary>The current amplitude of the running shake, in degrees.</summary>
    public float CurrentAngle() =>
        m_peakAngle * MathF.Pow(1 - Math.Clamp(m_elapsed / Duration, 0, 1), MathF.Max(m_decayExponent, 1));

    void Answer(ShakeMode mode, float strength)
    {
        var (factor, duration) = mode switch
        {
            ShakeMode.Tiny => (m_tinyStrength, m_tinyDurationMultiplier),
            ShakeMode.Medium => (m_mediumStrength, m_mediumDurationMultiplier),
            ShakeMode.Epic => (m_epicStrength, m_epicDurationMultiplier),
            _ => default,
        };
        if (factor > 0) Shake(MathF.Max(strength, 0) * factor, duration);
    }

    void End()
    {
        m_active = false;
        m_peakAngle = 0;
        Owner.LocalRotation = m_rest;
    }

    /// <summary>From -1 to 1.</summary>
    static float Swing(float seed, float phase) => 2 * (Noise.Perlin(seed, phase) - 0.5f);

    static void AttachTo(Scene scene, SceneLoadMode mode) => AttachTo(scene);

    static void AttachTo(Scene scene)
    {
        if (!scene.IsLoaded || scene.Name != GameplayCameraSwitch.SceneName) return;
        foreach (var camera in Camera.All)
        {
            if (camera.Owner.Scene != scene) continue;
            camera.Owner.GetOrAdd<CameraShake>();
            return;
        }
    }

    /// <summary>A smaller one doesn't cut a larger one short.</summary>
    void Swell(PunchSizeMode mode)
    {
        float amount = mode switch
        {
            PunchSizeMode.Tiny => m_tinySwell,
            PunchSizeMode.Medium => m_mediumSwell,
            PunchSizeMode.Epic => m_epicSwell,
            _ => 0,
        };
        if (amount > 0 && amount >= m_swell) (m_swell, m_swellElapsed) = (amount, 0);
    }

    void ShowSwell()
    {
        if (m_swell == 0) return;
        if (m_camera == null) m_camera = Get<Camera>();
        m_swellElapsed += Time.UnscaledDelta;
        if (m_camera == null || m_swellElapsed >= m_swellDuration)
        {
            m_swell = 0;
            return;
        }

        m_restFieldOfView = m_camera.FieldOfView;
        m_shownFieldOfView = m_restFieldOfView * (1 + m_swell * m_swellCurve.Evaluate(m_swellElapsed / m_swellDuration));
        m_camera.FieldOfView = m_shownFieldOfView;
    }

    /// <summary>A resize since the last frame may have set another one, which stays.</summary>
    void RestFieldOfView()
    {
        if (m_shownFieldOfView == 0) return;
        if (m_camera != null && m_camera.FieldOfView == m_shownFieldOfView) m_camera.FieldOfView = m_restFieldOfView;
        m_shownFieldOfView = 0;
    }

    void EndSwell()
    {
        RestFieldOfView();
        m_swell = 0;
    }
}
