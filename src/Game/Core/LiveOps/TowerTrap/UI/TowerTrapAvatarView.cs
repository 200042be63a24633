using System.Collections;
using System.Numerics;
using Core.UI;
using Engine.Loop;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.TowerTrap;

/// <summary>An entrant on the tower. All share one parent, whose order is their depth, and follow their spots from there.</summary>
public sealed class TowerTrapAvatarView : Component
{
    [Authored] AvatarView m_picture = null!;
    [Authored] SceneObject m_playerMark = null!;
    [Authored] float m_playerScale = 1.25f, m_gravity = 5200, m_maxSpeed = 5000, m_floorHeight = 130;
    [Authored] float m_squashDuration = 0.1f, m_fadeDistance = 120;
    [Authored] Vector3 m_fallShape = new(0.75f, 1.2f, 1);
    [Authored] Feedback? m_hopFeedback, m_landFeedback, m_splashFeedback;

    SceneObject? m_anchor;

    public int Order { get; set; }

    /// <summary>A parabola through both ends whose top lies that high above the higher one.</summary>
    public static Vector3 EvaluateJump(Vector3 start, Vector3 end, float height, float t)
    {
        float dy = end.Y - start.Y, top = MathF.Max(height, 0) + MathF.Max(dy, 0), a = top + MathF.Sqrt(top * (top - dy));
        return Vector3.Lerp(start, end, t) with { Y = start.Y + 2 * a * t - (2 * a - dy) * t * t };
    }

    public override void OnLateUpdate()
    {
        if (m_anchor != null && Owner.LocalPosition != PlaceOf(m_anchor)) Owner.LocalPosition = PlaceOf(m_anchor);
    }

    public void Show(TowerTrapLobby.Entry entry, SceneObject anchor)
    {
        m_picture.ShowWrapped(entry.IconIndex, entry.FrameIndex);
        m_playerMark.SetActive(entry.IsPlayer);
        Owner.LocalScale = new Vector3(entry.IsPlayer ? m_playerScale : 1);
        Owner.LocalPosition = PlaceOf(m_anchor = anchor);
    }

    public IEnumerator HopTo(SceneObject anchor, float height, float duration)
    {
        m_anchor = null;
        m_hopFeedback?.Play();
        var start = Owner.LocalPosition;
        for (float t = 0; t < 1; t += Time.UnscaledDelta / duration)
        {
            Owner.LocalPosition = EvaluateJump(start, PlaceOf(anchor), height, t);
            yield return null;
        }
        m_anchor = anchor;
        m_landFeedback?.Play();
    }

    public IEnumerator Fall(float delay)
    {
        m_anchor = null;
        var (size, group) = (Owner.LocalScale, Owner.GetOrAdd<CanvasGroup>());
        for (float time = 0, speed = 0; Owner.LocalPosition.Y > m_floorHeight; time += Time.UnscaledDelta)
        {
            if (time >= delay) speed = MathF.Min(m_maxSpeed, speed + m_gravity * Time.UnscaledDelta);
            Owner.LocalScale = size * Vector3.Lerp(Vector3.One, m_fallShape, MathF.Min(1, time / m_squashDuration));
            Owner.LocalPosition -= new Vector3(0, speed * Time.UnscaledDelta, 0);
            group.Alpha = Math.Clamp((Owner.LocalPosition.Y - m_floorHeight) / m_fadeDistance, 0, 1);
            yield return null;
        }
        m_splashFeedback?.Play();
        Owner.SetActive(false);
    }

    Vector3 PlaceOf(SceneObject anchor) => Owner.Parent!.ToLocal(anchor.Position);
}
