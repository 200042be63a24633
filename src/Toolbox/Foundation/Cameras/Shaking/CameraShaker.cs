/*
 * Turns a request into a shake whose strength follows a curve, and a punch into a temporary size
 * factor. OnCreate fills a ring of random directions; while a shake runs, each update advances
 * m_time and m_scaledTime, and Offset blends between two neighbours on the ring. One shake runs at
 * a time, and a new request either replaces it or is dropped. Punches run as promises, each with a
 * modifier of its own in the CameraSizeController, so they can overlap.
 */
using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Foundation.Feedbacks;
using Foundation.Timing;

namespace Foundation.Cameras;

/// <summary>
/// Responds to feedbacks: shakes the view in one of three strengths, and punches its size. It jolts from one direction to the
/// next, and never twice in a row to nearly the same side.
/// </summary>
public sealed class CameraShaker : Component
{
    const float BaseFps = 60;

    /// <summary>So close to its end a shake is over.</summary>
    const float AlmostOver = 0.999f;

    /// <summary>What moves; the camera hangs below it, and rests where this has no offset.</summary>
    [Authored] SceneObject m_transform = null!;
    [Authored] CameraSizeController m_cameraSizeController = null!;
    /// <summary>
    /// Must be at least 1, since the ring index is taken modulo its length. 71 directions at 31 a
    /// second go round in about 2.3 seconds.
    /// </summary>
    [Authored] int m_sampleCount = 71;
    [Authored] float m_baseStrength = 0.3f;
    [Authored] float m_androidStrengthMultiplier = 0.75f;

    /// <summary>Directions a second.</summary>
    [Authored] float m_baseFrequency = 31;
    [Authored] float m_baseShakeDuration = 0.3f;

    /// <summary>How far one direction may be turned from the last, in degrees.</summary>
    [Authored] Vector2 m_offsetRotationAngleRange = new(45, 315);
    [Authored] Curve m_strengthCurve = Curve.EaseInOut(0, 1, 1, 0);
    [Authored] Curve m_interpolationCurve = Curve.EaseInOut(0, 0, 1, 1);

    [Authored] float m_shakeTinyDurationMultiplier = 1;
    [Authored] float m_shakeTinyStrengthMultiplier = 1;
    [Authored] float m_shakeMediumDurationMultiplier = 0.9f;
    [Authored] float m_shakeMediumStrengthMultiplier = 1.5f;
    [Authored] float m_shakeEpicDurationMultiplier = 1.75f;
    [Authored] float m_shakeEpicStrengthMultiplier = 15;

    [Authored] Curve m_punchSizeCurve = Curve.Smooth((0, 0), (0.3f, 1), (1, 0));
    [Authored] float m_punchSizeDuration = 0.2f;
    [Authored] float m_punchSizeTinyAmount = 0.1f;
    [Authored] float m_punchSizeMediumAmount = 0.4f;
    [Authored] float m_punchSizeEpicAmount = 0.7f;

    Vector3[] m_offsets = [];
    bool m_isShaking;
    float m_startTime;
    float m_duration;
    float m_strength;
    float m_time;
    float m_currentFps = BaseFps;

    /// <summary>The position on the ring of directions; its integer part is the direction that the view is moving from.</summary>
    float m_scaledTime;

    public static CameraShaker? Instance { get; private set; }

    float Progress => Math.Clamp((m_time - m_startTime) / m_duration, 0, 1);

    public static void Shake(float durationMultiplier, float strengthMultiplier)
    {
        if (Instance != null) Instance.ShakeInstance(durationMultiplier, strengthMultiplier);
    }

    public override void OnCreate()
    {
        m_offsets = new Vector3[m_sampleCount];
        // By default each direction is turned from the last by 45 to 315 degrees, which leaves out
        // the 45 degrees to either side of it.
        float angle = Rng.Shared.Range(0f, 360);
        for (int i = 0; i < m_offsets.Length; i++)
        {
            m_offsets[i] = Vector3.Transform(Vector3.UnitY, Angles.FromEuler(0, 0, angle));
            angle += Rng.Shared.Range(m_offsetRotationAngleRange.X, m_offsetRotationAngleRange.Y);
        }
    }

    public override void OnEnable()
    {
        Instance = this;
        Feedback.CameraShakeRequested += OnShakeRequested;
        Feedback.CameraPunchRequested += PunchSize;
        (m_isShaking, m_time, m_scaledTime) = (false, 0, 0);
    }

    public override void OnDisable()
    {
        Feedback.CameraShakeRequested -= OnShakeRequested;
        Feedback.CameraPunchRequested -= PunchSize;
        // Another shaker may have been enabled since and must stay the Instance.
        if (ReferenceEquals(Instance, this)) Instance = null;
        if (m_isShaking && m_transform != null) m_transform.LocalPosition = Vector3.Zero;
    }

    public override void OnUpdate()
    {
        // Moves 5% of the way to this frame's rate: from 60, a frame of 1/30 s gives 58.5. A delta
        // of 0 would divide by zero. UpdateShake slows the ring by this rate: at a steady 30 it
        // passes 15.5 directions a second, about half a direction per frame, as at 60.
        if (Time.UnscaledDelta > 0) m_currentFps += (1 / Time.UnscaledDelta - m_currentFps) * 0.05f;
        UpdateShake(Time.Delta);
    }

    public void ShakeInstance(ShakeMode mode)
    {
        switch (mode)
        {
            case ShakeMode.None: break;
            case ShakeMode.Tiny: ShakeInstance(m_shakeTinyDurationMultiplier, m_shakeTinyStrengthMultiplier); break;
            case ShakeMode.Medium: ShakeInstance(m_shakeMediumDurationMultiplier, m_shakeMediumStrengthMultiplier); break;
            case ShakeMode.Epic: ShakeInstance(m_shakeEpicDurationMultiplier, m_shakeEpicStrengthMultiplier); break;
            default: throw new ArgumentOutOfRangeException(nameof(mode));
        }
    }

    /// <summary>Shows in this frame already. A weaker shake never cuts a stronger one short.</summary>
    public void ShakeInstance(float durationMultiplier, float strengthMultiplier)
    {
        float strength = m_baseStrength * strengthMultiplier * 0.7f;
        // Compares the new strength with what the running shake has left. A default epic shake has
        // 0.3 * 15 * 0.7 = 3.15; once the curve is down to 0.05, 0.16 is left, and a tiny one of
        // 0.21 takes over.
        if (m_isShaking && m_strengthCurve.Evaluate(Progress) * m_strength > strength) return;
        (m_isShaking, m_startTime) = (true, m_time);
        (m_strength, m_duration) = (strength, m_baseShakeDuration * durationMultiplier);
        // A delta of 0 sets the offset without moving time on.
        UpdateShake(0);
    }

    public void PunchSize(PunchSizeMode punchSizeMode)
    {
        if (punchSizeMode != PunchSizeMode.None) PunchSizeAsync(punchSizeMode).Forget();
    }

    public async Promise PunchSizeAsync(PunchSizeMode mode)
    {
        if (mode == PunchSizeMode.None) return;
        float amount = mode switch
        {
            PunchSizeMode.Tiny => m_punchSizeTinyAmount,
            PunchSizeMode.Medium => m_punchSizeMediumAmount,
            PunchSizeMode.Epic => m_punchSizeEpicAmount,
            _ => throw new ArgumentOutOfRangeException(nameof(mode)),
        };
        var modifier = m_cameraSizeController.AddModifier(1);
        for (float time = 0; time < m_punchSizeDuration; time += TimeUtility.ClampedDeltaTime)
        {
            // The exponential keeps the factor above 0 and makes it 1 where the curve is 0: an
            // amount of 0.4 at the curve's 1 gives 1.49.
            modifier.Value = MathF.Exp(m_punchSizeCurve.Evaluate(time / m_punchSizeDuration) * amount);
            await Promise.Yield();
            // The controller may have been destroyed during the wait.
            if (m_cameraSizeController == null) return;
        }

        m_cameraSizeController.RemoveModifier(modifier);
    }

    void OnShakeRequested(ShakeMode mode, float strength) => ShakeInstance(mode);

    void UpdateShake(float delta)
    {
        if (!m_isShaking) return;
        m_time += delta;

        // At fewer frames a second the view still has to show every direction.
        m_scaledTime += m_baseFrequency * delta * (m_currentFps / BaseFps);
        // Decided before the position is set, so that the last update puts the view back to zero.
        m_isShaking = Progress < AlmostOver;
        m_transform.LocalPosition = m_isShaking ? Offset() : Vector3.Zero;
    }

    Vector3 Offset()
    {
        // With 71 directions, a scaled time of 70.25 blends from direction 70 to direction 0, at
        // the curve's value for 0.25.
        int from = (int)m_scaledTime % m_offsets.Length;
        int to = (from + 1) % m_offsets.Length;
        float blend = Math.Clamp(m_interpolationCurve.Evaluate(m_scaledTime - MathF.Floor(m_scaledTime)), 0, 1);
        float strength = m_strengthCurve.Evaluate(Progress) * m_strength * m_androidStrengthMultiplier;
        return strength * Vector3.Lerp(m_offsets[from], m_offsets[to], blend);
    }
}
