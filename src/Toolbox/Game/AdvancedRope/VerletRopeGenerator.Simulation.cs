using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace AdvancedRope;

/// <summary>Moves the points, and keeps them as far apart as the rope is long.</summary>
public sealed partial class VerletRopeGenerator
{
    [Authored] public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>The share of their speed that points lose in a step.</summary>
    [Authored] public float AirFriction { get; set; } = 0.1f;

    /// <summary>The share of a length error that one solver iteration corrects.</summary>
    [Authored] public float Stiffness { get; set; } = 1;

    /// <summary>Solver iterations per step: more make the rope stretch less.</summary>
    [Authored] public int ConstraintIterations { get; set; } = 8;

    /// <summary>How hard a stretched rope pulls at the bodies that it is tied to.</summary>
    [Authored] public float RigidbodyInteractionForce { get; set; } = 10;

    void Simulate()
    {
        MoveNodes(Gravity * (Time.PhysicsStep * Time.PhysicsStep));
        for (int pass = 0; pass < ConstraintIterations; pass++)
        {
            ApplyConstraints();
            ApplyInterRopeConnection();
            if (EnableCollisions) ResolveCollisions();
        }

        Pull(ConnectedBodyStart, m_nodes[0], m_nodes[1]);
        Pull(ConnectedBodyEnd, m_nodes[^1], m_nodes[^2]);
    }

    void MoveNodes(Vector3 fall)
    {
        foreach (var node in m_nodes)
        {
            if (node.IsPinned)
            {
                if (node.PinnedTransform != null) node.Place(node.PinnedTransform.ToWorld(node.PinLocalPos));
                continue;
            }

            var way = (node.Position - node.PrevPosition) * (1 - AirFriction);
            node.PrevPosition = node.Position;
            node.Position += way + fall;
        }
    }

    void ApplyConstraints()
    {
        for (int i = 1; i < m_nodes.Count; i++)
        {
            var (a, b) = (m_nodes[i - 1], m_nodes[i]);
            var way = a.Position - b.Position;
            float length = way.Length();
            if (length < 1e-6f) continue;
            way *= Stiffness * (length - m_segmentLength) / length / 2;
            if (!a.IsPinned) a.Position -= way;
            if (!b.IsPinned) b.Position += way;
        }
    }

    /// <summary>Both ropes do this for their own points.</summary>
    void ApplyInterRopeConnection()
    {
        foreach (var node in m_nodes)
        {
            var partner = node.ConnectedNode;
            if (partner == null) continue;
            var error = node.Position - partner.Position - node.ConnectionOffset;
            if (node.IsPinned)
            {
                partner.Position += error;
                continue;
            }

            node.Position -= error * (partner.IsPinned ? 1 : 0.5f);
            if (!partner.IsPinned) partner.Position += error / 2;
        }
    }

    /// <summary>A body is pulled only while the rope is stretched.</summary>
    void Pull(Rigidbody? body, RopeNode end, RopeNode next)
    {
        if (body == null) return;
        var way = next.Position - end.Position;
        float length = way.Length(), over = length - m_segmentLength;
        if (over > 0) body.AddForceAt(way * (over * RigidbodyInteractionForce / length), end.Position);
    }
}
