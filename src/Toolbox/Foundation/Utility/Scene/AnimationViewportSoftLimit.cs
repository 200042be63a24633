using System.Numerics;
using Engine.Drawing;

namespace Foundation;

/// <summary>
/// Keeps an animated object on the screen: near an edge it moves less and less, however far the animation wants to take it.
/// All distances are shares of the screen.
/// </summary>
public sealed class AnimationViewportSoftLimit : Component
{
    /// <summary>The distance from the edge at which it begins to slow down.</summary>
    [Authored] float m_start = 0.1f;

    /// <summary>The distance from the edge that it never passes.</summary>
    [Authored] float m_end = 0.01f;

    /// <summary>The overshoot beyond the edge at which it reaches that limit.</summary>
    [Authored] float m_maxOverflow = 0.3f;

    /// <summary>Below 1 it slows down late, above 1 early.</summary>
    [Authored] float m_softness = 0.5f;

    public override void OnLateUpdate()
    {
        var camera = Camera.Main;
        if (camera == null) return;
        var place = camera.WorldToViewport(Owner.Position);
        var limited = new Vector3(Limit(place.X), Limit(place.Y), place.Z);
        if (limited != place) Owner.Position = camera.ViewportToWorld(limited);
    }

    float Limit(float x) => x < m_start ? LimitLow(x) : x > 1 - m_start ? 1 - LimitLow(1 - x) : x;

    float LimitLow(float x)
    {
        float t = Math.Clamp((m_start - x) / (m_start + m_maxOverflow), 0, 1);
        return m_start + (m_end - m_start) * MathF.Pow(t, m_softness);
    }
}
