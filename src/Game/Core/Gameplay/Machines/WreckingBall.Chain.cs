using System.Numerics;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>The chain, from the anchor down to the ball.</summary>
public sealed partial class WreckingBall : IRopeTubeSource
{
    const int MaxSegments = 32;
    const float LeastLength = 0.05f, LeastSegmentMass = 0.05f, LeastSegmentInertia = 0.02f;
    const float MaxLinearSpeed = 50, MaxSegmentTurn = 8, MaxDepenetrationSpeed = 3;

    static readonly RopeLink s_link = new(Spring: 120000, Damper: 3000);
    static readonly Vector3 s_upperEnd = Vector3.UnitY, s_lowerEnd = -Vector3.UnitY, s_ballTop = new(0, 0.5f, 0);

    readonly List<RopeSegment> m_segments = [];

    public int NodeCount => m_anchor == null || m_segments.Count == 0 ? 0 : m_segments.Count + 1;

    public int RebuildGeneration { get; private set; }

    public bool IsResting
    {
        get
        {
            if (!Released) return true;
            if (m_sphere == null || !m_sphere.IsSleeping) return false;
            foreach (var segment in m_segments)
            {
                if (!segment.Body.IsSleeping) return false;
            }

            return true;
        }
    }

    public void GetRopeNodesWorld(List<Vector3> into)
    {
        into.Clear();
        if (NodeCount == 0) return;
        into.Add(m_anchor.Owner.Position);
        foreach (var segment in m_segments) into.Add(segment.Owner.ToWorld(s_lowerEnd));
    }

    public void SetRodRenderersVisible(bool visible)
    {
        foreach (var segment in m_segments) segment.Renderer.Enabled = visible;
    }

    /// <summary>Hangs the ball where the level wants it, on a new chain.</summary>
    public void RebuildAndLayout()
    {
        RebuildGeneration++;
        foreach (var segment in m_segments) segment.Owner.Destroy();
        m_segments.Clear();
        float segmentLength = Layout();
        WireJoints();
        ApplyPhysics(segmentLength);
    }

    /// <summary>Lays out the links and returns the length of one.</summary>
    float Layout()
    {
        int count = Math.Clamp(m_segmentCount, 1, MaxSegments);
        var top = m_anchor.Owner.LocalPosition;
        var way = m_restLocalPos - top;
        var direction = way.LengthSquared() > 1e-6f ? Vector3.Normalize(way) : -Vector3.UnitY;
        var bottom = m_restLocalPos - direction * (m_ballScale / 2);
        float straight = MathF.Max(Vector3.Distance(bottom, top), LeastLength), length = MathF.Max(m_ropeLength, straight);

        Span<Vector3> nodes = stackalloc Vector3[count + 1];
        for (int i = 0; i <= count; i++) nodes[i] = Vector3.Lerp(top, bottom, (float)i / count);
        RopeUtility.SlackLayout(
            nodes, length / count, top, bottom, Owner.VectorToLocal(-Vector3.UnitY), length > straight + 0.0001f);
        for (int i = 0; i < count; i++)
            m_segments.Add(RopeUtility.CreateSegment(
                Owner, m_sphere.Owner.Layer, nodes[i], nodes[i + 1], m_ropeRadius, m_segmentMesh, m_ropeMaterial));

        var ball = m_sphere.Owner;
        ball.LocalPosition = m_restLocalPos;
        ball.LocalRotation = Angles.FromTo(Vector3.UnitY, -direction);
        ball.LocalScale = new Vector3(m_ballScale);
        return length / count;
    }

    void WireJoints()
    {
        RopeUtility.ConfigureLink(m_segments[0].Joint, m_anchor, s_upperEnd, Vector3.Zero, s_link);
        for (int i = 1; i < m_segments.Count; i++)
            RopeUtility.ConfigureLink(m_segments[i].Joint, m_segments[i - 1].Body, s_upperEnd, s_lowerEnd, s_link);
        RopeUtility.ConfigureLink(m_sphereJoint, m_segments[^1].Body, s_ballTop, s_lowerEnd, s_link);
    }

    /// <summary>Longer chains get more solver iterations and more damping.</summary>
    void ApplyPhysics(float segmentLength)
    {
        int count = m_segments.Count;
        float mass = MathF.Max(MathF.Min(m_ballMass * m_segmentMassFraction, m_ballMass / count), LeastSegmentMass);
        float inertia = MathF.Max(MathF.Max(mass * segmentLength * segmentLength / 12, mass * 0.03f), LeastSegmentInertia);
        int iterations = Math.Clamp(10 * count, 80, 250), velocityIterations = Math.Clamp(4 * count, 24, 80);
        float angularDamping = 2 + 3 * Math.Clamp((count - 4) / 16f, 0, 1);
        foreach (var segment in m_segments)
        {
            var body = segment.Body;
            body.IsKinematic = !Released;
            (body.Mass, body.Inertia) = (mass, new Vector3(inertia));
            (body.LinearDamping, body.AngularDamping, body.MaxAngularSpeed) = (0.1f, angularDamping, MaxSegmentTurn);
            ApplySolver(body, iterations, velocityIterations);
        }

        (m_sphere.Mass, m_sphere.CenterOfMass) = (m_ballMass, Vector3.Zero);
        (m_sphere.LinearDamping, m_sphere.AngularDamping) = (0.05f, 0.5f);
        ApplySolver(m_sphere, iterations, velocityIterations);
        m_sphereJoint.MassScale = m_ballMass / mass;
        Physics.SyncPlaces();
    }

    static void ApplySolver(Rigidbody body, int iterations, int velocityIterations)
    {
        (body.SolverIterations, body.VelocitySolverIterations) = (iterations, velocityIterations);
        (body.MaxLinearSpeed, body.MaxDepenetrationSpeed) = (MaxLinearSpeed, MaxDepenetrationSpeed);
    }
}
