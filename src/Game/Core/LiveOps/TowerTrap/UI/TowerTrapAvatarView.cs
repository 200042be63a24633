using System.Collections;
using System.Numerics;
using Core.LiveOps.Traps;
using Engine.Loop;
using Engine.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>An entrant on the tower, which hops up and falls down.</summary>
public sealed class TowerTrapAvatarView : TrapAvatarView
{
    [Authored] float m_gravity = 5200, m_maxSpeed = 5000, m_floorHeight = 130;
    [Authored] float m_squashDuration = 0.1f, m_fadeDistance = 120;
    [Authored] Vector3 m_fallShape = new(0.75f, 1.2f, 1);

    /// <summary>A parabola through both ends whose top lies that high above the higher one.</summary>
    public static Vector3 EvaluateJump(Vector3 start, Vector3 end, float height, float t)
    {
        float dy = end.Y - start.Y, top = MathF.Max(height, 0) + MathF.Max(dy, 0), a = top + MathF.Sqrt(top * (top - dy));
        return Vector3.Lerp(start, end, t) with { Y = start.Y + 2 * a * t - (2 * a - dy) * t * t };
    }

    public IEnumerator HopTo(SceneObject anchor, float height, float duration)
    {
        Anchor = null;
        HopFeedback?.Play();
        var start = Owner.LocalPosition;
        for (float t = 0; t < 1; t += Time.UnscaledDelta / duration)
        {
            Owner.LocalPosition = EvaluateJump(start, PlaceOf(anchor), height, t);
            yield return null;
        }
        Anchor = anchor;
        LandFeedback?.Play();
    }

    public IEnumerator Fall(float delay)
    {
        Anchor = null;
        var (size, group) = (Owner.LocalScale, Owner.GetOrAdd<CanvasGroup>());
        for (float time = 0, speed = 0; Owner.LocalPosition.Y > m_floorHeight; time += Time.UnscaledDelta)
        {
            if (time >= delay) speed = MathF.Min(m_maxSpeed, speed + m_gravity * Time.UnscaledDelta);
            Owner.LocalScale = size * Vector3.Lerp(Vector3.One, m_fallShape, MathF.Min(1, time / m_squashDuration));
            Owner.LocalPosition -= new Vector3(0, speed * Time.UnscaledDelta, 0);
            group.Alpha = Math.Clamp((Owner.LocalPosition.Y - m_floorHeight) / m_fadeDistance, 0, 1);
            yield return null;
        }
        SplashFeedback?.Play();
        Owner.SetActive(false);
    }
}
