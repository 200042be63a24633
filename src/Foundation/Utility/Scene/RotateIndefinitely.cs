using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation;

/// <summary>Turns its object on and on.</summary>
public sealed class RotateIndefinitely : Component
{
    /// <summary>Degrees a second about each axis.</summary>
    [Authored] Vector3 m_velocity = new(0, 0, 540);

    /// <summary>Begin with any turn instead, at most as fast as this.</summary>
    [Authored] bool m_randomVelocity;
    [Authored] float m_randomMagnitude = 120;

    /// <summary>Turn about the axes of the world, not the object's own.</summary>
    [Authored] bool m_inWorldSpace;

    public override void OnCreate()
    {
        if (m_randomVelocity) m_velocity = Rng.Shared.InSphere() * m_randomMagnitude;
    }

    public override void OnUpdate()
    {
        var turn = Angles.FromEuler(m_velocity * TimeUtility.ClampedDeltaTime);
        if (m_inWorldSpace) Owner.Rotation = turn * Owner.Rotation;
        else Owner.LocalRotation *= turn;
    }
}
