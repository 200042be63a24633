using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Lays ropes and chains out, and ties their links together.</summary>
public static class RopeUtility
{
    const int SagPasses = 30, PassesPerSag = 5, LastPasses = 50;

    /// <summary>How far a pass lets the rope drop, as a share of a link.</summary>
    const float SagStep = 0.3f;

    /// <summary>Distance below which two nodes count as coincident.</summary>
    const float NoLength = 1e-5f;

    /// <summary>
    /// Moves the nodes between the two ends so that neighbours are a link apart: on a straight line, or, for a rope with slack,
    /// in a hanging curve.
    /// </summary>
    public static void SlackLayout(Span<Vector3> nodes, float segLen, Vector3 pin0, Vector3 pinN, Vector3 downLocal, bool slack)
    {
        if (slack)
        {
            var down = downLocal.LengthSquared() > 1e-6f ? Vector3.Normalize(downLocal) : -Vector3.UnitY;
            for (int pass = 0; pass < SagPasses; pass++)
            {
                foreach (ref var node in nodes[1..^1]) node += down * (SagStep * segLen);
                Relax(nodes, segLen, pin0, pinN, PassesPerSag);
            }
        }

        Relax(nodes, segLen, pin0, pinN, LastPasses);
    }

    public static void Relax(Span<Vector3> nodes, float segLen, Vector3 pin0, Vector3 pinN, int iters)
    {
        int last = nodes.Length - 1;
        for (int pass = 0; pass < iters; pass++)
        {
            (nodes[0], nodes[last]) = (pin0, pinN);
            for (int i = 0; i < last; i++)
            {
                var way = nodes[i + 1] - nodes[i];
                float distance = way.Length();
                float weightA = i == 0 ? 0 : 0.5f, weightB = i + 1 == last ? 0 : 0.5f, weight = weightA + weightB;
                if (distance < 1e-6f || weight == 0) continue;
                way *= (distance - segLen) / distance / weight;
                nodes[i] += weightA * way;
                nodes[i + 1] -= weightB * way;
            }
        }

        (nodes[0], nodes[last]) = (pin0, pinN);
    }

    /// <summary>Makes a link between two points of the parent's space; its upper end lies at the first.</summary>
    public static RopeSegment CreateSegment(
        SceneObject parent, int layer, Vector3 from, Vector3 to, float radius, Mesh? mesh, Material? material)
    {
        var node = new SceneObject(nameof(RopeSegment), parent) { Layer = layer };
        float length = Vector3.Distance(from, to);
        node.LocalPosition = (from + to) / 2;
        node.LocalRotation = length > NoLength ? Angles.FromTo(Vector3.UnitY, (from - to) / length) : Quaternion.Identity;
        node.LocalScale = new Vector3(2 * radius, MathF.Max(length, 1e-4f) / 2, 2 * radius);
        var segment = node.Add<RopeSegment>();
        segment.Renderer = node.Add<MeshRenderer>();
        (segment.Renderer.Mesh, segment.Renderer.Material) = (mesh, material);
        segment.Collider = node.Add<CapsuleCollider>();
        segment.Body = node.Add<Rigidbody>();
        segment.Body.IsInterpolated = true;
        segment.Joint = node.Add<Joint>();
        return segment;
    }

    /// <summary>Configures a joint that holds its body at a point of another one.</summary>
    public static void ConfigureLink(
        Joint joint, Rigidbody connected, Vector3 anchor, Vector3 connectedAnchor, in RopeLink link)
    {
        joint.ConnectedBody = connected;
        joint.Anchor = anchor;
        joint.ConnectedAnchor = connectedAnchor;
        if (!link.IsRigid) (joint.LinearSpring, joint.LinearDamper) = (link.Spring, link.Damper);
        if (link.BendSpring > 0) (joint.DriveSpring, joint.DriveDamper) = (link.BendSpring, link.BendDamper);
        joint.MaxStretch = MathF.Max(link.MaxStretch, 0);
    }
}
