using System.Collections;
using System.Numerics;
using Core.LiveOps.Traps;
using Engine.Drawing;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.TroubleTrap;

/// <summary>
/// An entrant of the crossing. It fidgets on its stone, stretches in a hop, squashes on landing and flails when it sinks.
/// </summary>
public sealed class TroubleTrapAvatarView : TrapAvatarView
{
    const float SquashDuration = 0.3f, Squash = 0.26f, Stretch = 0.18f, HopLean = 16, Flail = 24;

    /// <summary>Fades the avatar, but not its splash.</summary>
    [Authored] CanvasGroup m_body = null!;

    [Authored] ParticleSystem m_splash = null!;
    [Authored] float m_fidgetHeight = 7, m_fidgetLean = 4;

    float m_sinceLanding = SquashDuration;

    /// <summary>A quadratic curve whose control point lies that high above the middle.</summary>
    public static Vector3 EvaluateArc(Vector3 start, Vector3 end, float height, float t)
    {
        t = Math.Clamp(t, 0, 1);
        var control = (start + end) / 2 + new Vector3(0, height, 0);
        return Vector3.Lerp(Vector3.Lerp(start, control, t), Vector3.Lerp(control, end, t), t);
    }

    public override void OnUpdate()
    {
        if (Anchor == null) return;
        float rest = MathF.Max(0, 1 - (m_sinceLanding += Time.UnscaledDelta) / SquashDuration);

        // Each has a pace of its own, so that the crowd never moves in step.
        float sway = (float)Math.Sin(Time.UnscaledNow * (2.6 + Order % 5 * 0.3) + Order * 1.7);
        Pose(-Squash * rest * MathF.Cos((1 - rest) * MathF.Tau), m_fidgetLean * sway, m_fidgetHeight * sway * sway);
    }

    public override void SnapTo(SceneObject? anchor)
    {
        base.SnapTo(anchor);
        m_body.Alpha = 1;
    }

    /// <summary>Follows an anchor that moves meanwhile.</summary>
    public void PlayHopTo(SceneObject? anchor, float height, float duration, Action? onLand = null)
    {
        if (anchor == null) onLand?.Invoke();
        else Move(Hop());

        IEnumerator Hop()
        {
            yield return Arc(() => PlaceOf(anchor), height, duration);
            (Anchor, m_sinceLanding) = (anchor, 0);
            LandFeedback?.Play();
            onLand?.Invoke();
        }
    }

    /// <param name="failAnchor">Without one it jumps on the spot.</param>
    public void PlaySink(SceneObject? failAnchor, float height, float arcDuration, float sinkDistance, float sinkDuration,
        float endDelay, Action? onDone = null)
    {
        var surface = failAnchor != null ? PlaceOf(failAnchor) : Owner.LocalPosition;
        Move(Sink());

        IEnumerator Sink()
        {
            yield return Arc(() => surface, height, arcDuration);
            SplashFeedback?.Play();
            m_splash.Play();
            for (float t = 0; t < 1; t += Time.UnscaledDelta / sinkDuration)
            {
                float depth = 1 - (1 - t) * (1 - t) * (1 - t);
                Pose(0, Flail * MathF.Sin(t * 5 * MathF.Tau), -sinkDistance * depth);
                m_body.Alpha = 1 - depth;
                yield return null;
            }

            m_body.Alpha = 0;
            yield return Wait.RealSeconds(endDelay);
            SnapTo(null);
            onDone?.Invoke();
        }
    }

    void Move(IEnumerator motion)
    {
        StopAllRoutines();
        Anchor = null;
        Owner.SetActive(true);
        StartRoutine(motion);
    }

    IEnumerator Arc(Func<Vector3> end, float height, float duration)
    {
        PlayHop();
        var start = Owner.LocalPosition;
        float lean = end().X > start.X ? -HopLean : HopLean;
        for (float t = Time.UnscaledDelta / duration; t < 1; t += Time.UnscaledDelta / duration)
        {
            float flight = MathF.Sin(MathF.PI * t);
            Owner.LocalPosition = EvaluateArc(start, end(), height, 1 - (1 - t) * (1 - t));
            Pose(Stretch * flight, lean * flight, 0);
            yield return null;
        }

        Owner.LocalPosition = end();
    }

    void Pose(float stretch, float lean, float lift)
    {
        var body = m_body.Owner;
        body.LocalScale = new Vector3(1 - stretch, 1 + stretch, 1);
        body.LocalEulerAngles = new Vector3(0, 0, lean);
        body.LocalPosition = new Vector3(0, lift, 0);
    }
}
