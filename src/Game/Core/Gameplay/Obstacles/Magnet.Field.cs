using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Attraction and repulsion at a distance.</summary>
public sealed partial class Magnet
{
    /// <summary>Half the longest side: the distance at which another magnet touches.</summary>
    float m_contactRadius = 0.5f;

    /// <summary>Returns the force between two magnets after falloff, and the direction to the other one.</summary>
    public float FieldForce(Magnet other, float strength, out Vector3 direction)
    {
        direction = Vector3.Zero;
        if (m_settings == null) return 0;
        var way = other.Owner.Position - Owner.Position;
        float distance = way.Length();
        if (distance < 1e-4f || distance > m_settings.FieldRadius) return 0;
        direction = way / distance;
        float touching = m_contactRadius + other.m_contactRadius;
        float gap = (distance - touching) / MathF.Max(m_settings.FieldRadius - touching, 0.001f);
        return m_settings.Falloff(Math.Clamp(gap, 0, 1)) * strength;
    }

    /// <summary>Each pair once: blue ones handle the red ones, and each handles those of its colour that came after it.</summary>
    void PullAndPush()
    {
        if (m_settings == null || Physics.IsSteppedByScript || !IsLive) return;
        var body = ClusterBody;
        if (body == null) return;
        if (m_color == MagnetColor.Blue)
        {
            foreach (var red in s_redMagnets)
            {
                float force = ForceOn(red, body, m_settings.AttractionForce, out var direction);
                if (force > 0) PushPair(body, red, m_settings.ShapePairForce(direction * force));
            }
        }

        if (!m_settings.SameColorRepulsion) return;
        for (int i = m_registryIndex + 1; i < Registry.Count; i++)
        {
            float force = ForceOn(Registry[i], body, m_settings.RepulsionForce, out var direction);
            if (force > 0) PushPair(body, Registry[i], direction * -force);
        }
    }

    bool IsLive => !Completed && !IsFrozenForStageSlide;

    /// <summary>Zero between magnets that stick together.</summary>
    float ForceOn(Magnet other, Rigidbody body, float strength, out Vector3 direction)
    {
        direction = Vector3.Zero;
        return other.ClusterBody == null || other.ClusterBody == body || !other.IsLive
            ? 0
            : FieldForce(other, strength, out direction);
    }

    void PushPair(Rigidbody body, Magnet other, Vector3 force)
    {
        body.AddForceAt(force, Owner.Position);
        other.ClusterBody!.AddForceAt(-force, other.Owner.Position);
    }
}
