using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Lays the links out between the ends and ties them together.</summary>
public sealed partial class Rope
{
    const int FewestSegments = 2, MostSegments = 24;

    /// <summary>Ends on the same spot still need a rope of some length.</summary>
    const float LeastGap = 0.05f;

    const float LeastInertia = 0.001f;
    const float MaxDepenetrationSpeed = 3;

    static readonly Vector3 s_upperEnd = Vector3.UnitY, s_lowerEnd = -Vector3.UnitY;

    float m_builtSegmentLength;

    public int RebuildGeneration { get; private set; }

    void Build()
    {
        ClearSegments();
        RebuildGeneration++;
        PrepareEnd(0);
        PrepareEnd(1);

        Vector3 from = AttachPointWorld(0), to = AttachPointWorld(1);
        int count = Math.Clamp(m_segmentCount, FewestSegments, MostSegments);
        float gap = MathF.Max(Vector3.Distance(from, to), LeastGap), length = gap + MathF.Max(m_extraLength, 0);
        m_builtSegmentLength = length / count;

        (from, to) = (Owner.ToLocal(from), Owner.ToLocal(to));
        Span<Vector3> nodes = stackalloc Vector3[count + 1];
        for (int i = 0; i <= count; i++) nodes[i] = Vector3.Lerp(from, to, (float)i / count);
        RopeUtility.SlackLayout(
            nodes, m_builtSegmentLength, from, to, Owner.VectorToLocal(-Vector3.UnitY), length > gap + 0.0001f);

        int layer = Layers.Find("Rope");
        for (int i = 0; i < count; i++)
            m_segments.Add(
                RopeUtility.CreateSegment(Owner, layer, nodes[i], nodes[i + 1], m_ropeRadius, m_segmentMesh, m_ropeMaterial));
        if (m_hitFeedback != null) m_segments.ForEach(segment => segment.Owner.Add<BlockerHit>().Feedback = m_hitFeedback);
        WireJoints();
        foreach (var end in m_ends) IgnoreEndCollisions(end.DynamicBody);
        ApplyPhysics();
    }

    void ClearSegments()
    {
        foreach (var segment in m_segments)
        {
            if (segment != null) segment.Owner.Destroy();
        }

        m_segments.Clear();
        foreach (var end in m_ends) end.Joint = null;
    }

    void PrepareEnd(int index)
    {
        var end = End(index);
        if (end.HasLostBody) end.Sever();
        end.Body = end.DynamicBody;
        var anchor = AnchorOf(index);
        if (end.DynamicBody != null) end.LocalOffset = end.DynamicBody.Owner.ToLocal(end.DynamicBody.Owner.Position + end.Offset);
        else if (!end.IsFree && anchor != null) end.Body = EnsureAnchor(anchor);
    }

    static Rigidbody EnsureAnchor(SceneObject anchor)
    {
        var body = anchor.GetOrAdd<Rigidbody>();
        (body.IsKinematic, body.IsInterpolated, body.UsesGravity) = (true, true, false);
        return body;
    }

    void WireJoints()
    {
        var link = new RopeLink(m_linearSpring, m_linearDamper, m_maxStretch, m_bendSpring, m_bendDamper, m_rigidLinks);
        for (int i = 1; i < m_segments.Count; i++)
            RopeUtility.ConfigureLink(m_segments[i].Joint, m_segments[i - 1].Body, s_upperEnd, s_lowerEnd, link);

        var first = m_segments[0].Joint;
        if (m_ends[0].Body != null) WireEnd(m_ends[0], first, s_upperEnd, link);
        else first.Destroy();
        if (m_ends[1].Body != null) WireEnd(m_ends[1], m_segments[^1].Owner.Add<ConfigurableJoint>(), s_lowerEnd, link);
    }

    void WireEnd(RopeEnd end, ConfigurableJoint joint, Vector3 anchor, in RopeLink link)
    {
        RopeUtility.ConfigureLink(joint, end.Body!, anchor, end.DynamicBody != null ? end.LocalOffset : default, link);
        if (end.DynamicBody != null) joint.ConnectedMassScale = LoadMassScale(end.DynamicBody.Mass);
        end.Joint = joint;
    }

    /// <summary>Scales a heavy load's mass to that of a link at the joint, so that the solver stays stable.</summary>
    float LoadMassScale(float load)
    {
        if (m_loadMassEqualization <= 0 || m_segmentMass <= 0 || load <= m_segmentMass) return 1;
        return 1 + (load / m_segmentMass - 1) * MathF.Min(m_loadMassEqualization, 1);
    }

    void IgnoreEndCollisions(Rigidbody? attached)
    {
        if (attached == null) return;
        foreach (var collider in attached.Owner.GetAllBelow<Collider>())
        {
            if (!collider.Enabled || collider.IsTrigger) continue;
            foreach (var segment in m_segments) Physics.IgnorePair(collider, segment.Collider);
        }
    }

    void ApplyPhysics()
    {
        float inertia = MathF.Max(m_segmentMass * m_builtSegmentLength * m_builtSegmentLength / 12, LeastInertia);
        foreach (var segment in m_segments)
        {
            var body = segment.Body;
            body.UsesGravity = m_segmentGravityScale >= FullGravity;
            (body.Mass, body.Inertia) = (m_segmentMass, new Vector3(inertia));
            (body.SolverIterations, body.VelocitySolverIterations) = (m_solverIterations, m_solverVelocityIterations);
            (body.LinearDamping, body.AngularDamping) = (m_linearDamping, m_angularDamping);
            (body.MaxLinearSpeed, body.MaxAngularSpeed) = (m_maxLinearVelocity, m_maxAngularVelocity);
            body.MaxDepenetrationSpeed = MaxDepenetrationSpeed;
        }

        Physics.SyncPlaces();
        if (!m_sleepOnSpawn) return;
        foreach (var segment in m_segments) segment.Body.Sleep();
    }
}
