using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation;

/// <summary>Rotates its object continuously while it is visible.</summary>
public sealed class RotateIndefinitely : Component
{
    /// <summary>Degrees a second about each axis.</summary>
    [Authored] Vector3 m_velocity = new(0, 0, 540);

    /// <summary>Start with a random angular velocity instead, at most this fast.</summary>
    [Authored] bool m_randomVelocity;
    [Authored] float m_randomMagnitude = 120;

    /// <summary>Turn about the axes of the world, not the object's own.</summary>
    [Authored] bool m_inWorldSpace;

    Renderer? m_renderer;

    public override void OnCreate()
    {
        m_renderer = Get<Renderer>();
        if (m_randomVelocity) m_velocity = Rng.Shared.InSphere() * m_randomMagnitude;
    }

    public override void OnUpdate()
    {
        if (m_renderer != null && !m_renderer.IsVisible) return;
        var turn = Angles.FromEuler(m_velocity * TimeUtility.ClampedDeltaTime);
        if (m_inWorldSpace) Owner.Rotation = turn * Owner.Rotation;
        else Owner.LocalRotation *= turn;
    }
}
