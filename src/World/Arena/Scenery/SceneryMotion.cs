using System.Numerics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Keeps a piece of scenery gently moving: a windmill's sails, a moored boat, a balloon.</summary>
public sealed class SceneryMotion : Component
{
    /// <summary>Degrees a second about the object's own axes.</summary>
    [Authored] Vector3 m_spin;

    /// <summary>How far it swings to either side: in its parent's units, and in degrees.</summary>
    [Authored] Vector3 m_sway, m_rock;

    /// <summary>Seconds of one swing there and back.</summary>
    [Authored] float m_period = 4;

    Vector3 m_position;
    Quaternion m_rotation;
    float m_age;

    public override void OnCreate() => (m_position, m_rotation) = (Owner.LocalPosition, Owner.LocalRotation);

    public override void OnUpdate()
    {
        m_age += Time.Delta;
        var (sin, cos) = MathF.SinCos(m_age * MathF.Tau / m_period + m_position.X);
        Owner.LocalPosition = m_position + sin * m_sway;
        Owner.LocalRotation = m_rotation * Angles.FromEuler(cos * m_rock + m_age * m_spin);
    }
}
