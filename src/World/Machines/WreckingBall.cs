using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>A heavy ball on a chain. It hangs motionless until a shot strikes it; then it swings into the toys.</summary>
public sealed class WreckingBall : Entity, IRopeTubeSource
{
    const int MaxSegments = 32;
    const float LeastLength = 0.05f, LeastSegmentMass = 0.05f, LeastSegmentInertia = 0.02f;
    const float MaxLinearSpeed = 50, MaxSegmentTurn = 8, MaxDepenetrationSpeed = 3;

    static readonly RopeLink s_link = new(Spring: 120000, Damper: 3000);
    static readonly Vector3 s_upperEnd = Vector3.UnitY, s_lowerEnd = -Vector3.UnitY, s_ballTop = new(0, 0.5f, 0);

    [Authored] Rigidbody m_anchor = null!;
    [Authored] Rigidbody m_sphere = null!;

    /// <summary>Ties the ball to the last link.</summary>
    [Authored] Joint m_sphereJoint = null!;

    /// <summary>Where the ball hangs at first.</summary>
    [Authored] Vector3 m_restLocalPos = new(3, -1, 0);

    /// <summary>The ball's diameter.</summary>
    [Authored] float m_ballScale = 1;

    [Authored] float m_ballMass = 30;
    [Authored] int m_segmentCount = 5;

    /// <summary>If it is longer than the straight distance, the chain sags.</summary>
    [Authored] float m_ropeLength;

    /// <summary>A link's mass, as a share of the ball's.</summary>
    [Authored] float m_segmentMassFraction = 0.15f;

    [Authored] float m_ropeRadius = 0.06f;
    [Authored] Mesh? m_segmentMesh;
    [Authored] Material? m_ropeMaterial;

    readonly List<RopeSegment> m_segments = [];

    /// <summary>The ball has been struck, and swings.</summary>
    public bool Released { get; private set; }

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

    public override Bounds Reach =>
        Bounds.Around(Owner.ToWorld(m_restLocalPos), new Vector3(m_ballScale)).Union(Bounds.Around(Owner.Position, Vector3.One));

    public override bool WillHitToys => Pendulum.WillHitToys(m_sphere, m_anchor.Position);

    public override void OnStart() => RebuildAndLayout();

    public void Release()
    {
        if (Released) return;
        Released = true;
        Level.ReleaseToysAround(Owner);
        foreach (var segment in m_segments) LetGo(segment.Body);
        LetGo(m_sphere);
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["rest"] = m_restLocalPos.ToJson();
        data["ballScale"] = m_ballScale;
        data["ballMass"] = m_ballMass;
        data["count"] = m_segmentCount;
        data["ropeLen"] = m_ropeLength;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_restLocalPos = data.ReadVector("rest", m_restLocalPos);
        m_ballScale = data.ReadFloat("ballScale", m_ballScale);
        m_ballMass = data.ReadFloat("ballMass", m_ballMass);
        m_segmentCount = (int)data.ReadFloat("count", m_segmentCount);
        m_ropeLength = data.ReadFloat("ropeLen", m_ropeLength);
    }

    static void LetGo(Rigidbody body)
    {
        body.IsKinematic = false;
        body.WakeUp();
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
