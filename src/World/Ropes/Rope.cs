using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>
/// A rope of jointed links. Each end hangs from an anchor, from a body that moves, or from nothing. It is rebuilt each time it is
/// enabled, so set its ends before enabling it.
/// </summary>
public sealed class Rope : Component, IRopeTubeSource
{
    /// <summary>From this scale on the links simply fall.</summary>
    const float FullGravity = 0.999f;

    const int FewestSegments = 2, MostSegments = 24;

    /// <summary>Ends on the same spot still need a rope of some length.</summary>
    const float LeastGap = 0.05f;

    const float LeastInertia = 0.001f;

    const float MaxDepenetrationSpeed = 3;

    static readonly Vector3 s_upperEnd = Vector3.UnitY, s_lowerEnd = -Vector3.UnitY;

    [Authored] SceneObject? m_endA;
    [Authored] SceneObject? m_endB;

    /// <summary>How much longer the rope is than the distance between its ends.</summary>
    [Authored] float m_extraLength;

    /// <summary>Rope that is only drawn, up from end A's anchor, to leave the screen instead of ending in the air.</summary>
    [Authored] float m_visualExtensionA;

    [Authored] int m_segmentCount = 8;
    [Authored] float m_ropeRadius = 0.06f;

    /// <summary>Not much lighter than what hangs on the rope, or the rope stretches.</summary>
    [Authored] float m_segmentMass = 1.5f;

    /// <summary>The links don't give way at all, which trades sag for tension.</summary>
    [Authored] bool m_rigidLinks;

    [Authored] float m_linearSpring = 300000;
    [Authored] float m_linearDamper = 6000;

    /// <summary>The most that two links can separate under load; 0 for no limit.</summary>
    [Authored] float m_maxStretch = 0.05f;

    /// <summary>Turns the links back to how they were laid out: 0 is a slack chain, a few thousand a taut cable.</summary>
    [Authored] float m_bendSpring = 2000;

    [Authored] float m_bendDamper = 100;
    [Authored] int m_solverIterations = 60;
    [Authored] int m_solverVelocityIterations = 20;
    [Authored] float m_linearDamping = 1;
    [Authored] float m_angularDamping = 1;

    /// <summary>
    /// How much a load's mass is scaled towards a link's at its joint; at 0 a heavy load makes the rope unstable.
    /// </summary>
    [Authored] float m_loadMassEqualization = 1;

    /// <summary>
    /// The share of gravity that pulls at the rope itself, until one of its toys falls. A rope between toys needs 0: it neither sags
    /// nor draws them together, yet feels hits.
    /// </summary>
    [Authored] float m_segmentGravityScale;

    /// <summary>The rope stays as it was laid out until something touches it.</summary>
    [Authored] bool m_sleepOnSpawn = true;

    [Authored] float m_maxAngularVelocity = 2;
    [Authored] float m_maxLinearVelocity = 5;
    [Authored] Mesh? m_segmentMesh;
    [Authored] Material? m_ropeMaterial;

    /// <summary>For a ball that sets the rope swinging.</summary>
    [Authored] Feedback? m_hitFeedback;

    readonly RopeEnd[] m_ends = [new(), new()];
    readonly List<RopeSegment> m_segments = new(MostSegments);
    float m_builtSegmentLength;
    bool m_hasWeight;

    public float ExtraLength { get => m_extraLength; set => m_extraLength = value; }

    public int RebuildGeneration { get; private set; }

    public int NodeCount
    {
        get
        {
            int count = 0;
            foreach (var segment in m_segments)
            {
                if (segment != null) count++;
            }

            return count == 0 ? 0 : VisualExtensionNodeCount + count + 1;
        }
    }

    public bool IsResting
    {
        get
        {
            foreach (var segment in m_segments)
            {
                if (segment != null && !segment.Body.IsSleeping) return false;
            }

            return true;
        }
    }

    /// <summary>It was tied to bodies that moved, and all of them are gone.</summary>
    public bool HasLostLoad =>
        Array.Exists(m_ends, static end => end.TiedHeight != null) && Array.TrueForAll(m_ends, static end => end.DynamicBody == null);

    /// <summary>An anchor or a machine still holds it, and no toy.</summary>
    bool HangsFromScenery => Array.Exists(m_ends, static end => end.Body != null && end.Body.Owner.GetAbove<Obstacle>() == null);

    int VisualExtensionNodeCount =>
        m_visualExtensionA <= 0 || m_endA == null || m_ends[0].DynamicBody != null || m_ends[0].Body == null
            ? 0
            : Math.Max(1, (int)MathF.Ceiling(m_visualExtensionA / MathF.Max(m_builtSegmentLength, LeastGap)));

    public override void OnEnable() => Build();

    public override void OnDisable() => ClearSegments();

    public override void OnPhysicsStep()
    {
        bool hasLostOne = false;
        foreach (var end in m_ends)
        {
            if (!end.HasLostBody) continue;
            end.Sever();
            hasLostOne = true;
        }

        if (hasLostOne && !HangsFromScenery)
        {
            // It goes with the first toy or balloon instead of lying about, or holding another toy on its table.
            Enabled = false;
            return;
        }

        if (m_hasWeight) return;
        if (hasLostOne || Array.Exists(m_ends, static end => end.HasFallen)) TakeWeight();
        else if (!Physics.IsSteppedByScript && m_segmentGravityScale > 0) ApplyScaledGravity();
    }

    /// <summary>Ties an end to a body that moves. Ends are numbered: 0 is A, 1 is B.</summary>
    /// <param name="localOffset">From the body's position, in world axes.</param>
    public void SetDynamicEnd(int end, Rigidbody? body, Vector3 localOffset)
    {
        var target = End(end);
        (target.DynamicBody, target.Offset) = (body, localOffset);
    }

    public void SetFreeEnd(int end, bool free) => End(end).IsFree = free;

    /// <summary>The link at an end; null while the rope is switched off.</summary>
    public Rigidbody? GetEndSegment(int end) => m_segments.Count == 0 ? null : m_segments[end == 0 ? 0 : ^1].Body;

    /// <summary>The point in the world that an end hangs from.</summary>
    public Vector3 AttachPointWorld(int end)
    {
        var target = End(end);
        if (target.DynamicBody != null) return target.DynamicBody.Owner.ToWorld(target.LocalOffset);
        var anchor = AnchorOf(end);
        return anchor != null ? anchor.Position : Owner.Position;
    }

    RopeEnd End(int end) => m_ends[end == 0 ? 0 : 1];

    SceneObject? AnchorOf(int end) => end == 0 ? m_endA : m_endB;

    /// <summary>Otherwise the toys would float on a rope that is heavier than they are, yet doesn't fall.</summary>
    void TakeWeight()
    {
        m_hasWeight = true;
        foreach (var segment in m_segments)
        {
            if (segment != null) (segment.Body.UsesGravity, segment.Body.MaxLinearSpeed) = (true, float.PositiveInfinity);
        }
    }

    void ApplyScaledGravity()
    {
        var pull = Physics.Gravity * m_segmentGravityScale;
        foreach (var segment in m_segments)
        {
            if (segment != null && !segment.Body.IsSleeping) segment.Body.AddForce(pull, ForceMode.Acceleration);
        }
    }

    void Build()
    {
        ClearSegments();
        RebuildGeneration++;
        m_hasWeight = m_segmentGravityScale >= FullGravity;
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

        // A load that was lost while the rope was switched off is noticed in the next physics step.
        if (end.TiedHeight != null && end.DynamicBody == null) return;
        end.Body = end.DynamicBody;
        end.TiedHeight = end.DynamicBody != null ? end.DynamicBody.Owner.Position.Y : null;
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
        if (m_ends[1].Body != null) WireEnd(m_ends[1], m_segments[^1].Owner.Add<Joint>(), s_lowerEnd, link);
    }

    void WireEnd(RopeEnd end, Joint joint, Vector3 anchor, in RopeLink link)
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
            body.UsesGravity = m_hasWeight;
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

    public void GetRopeNodesWorld(List<Vector3> into)
    {
        into.Clear();
        if (m_segments.Count == 0) return;
        var start = StartPoint();
        int extension = VisualExtensionNodeCount;
        for (int i = extension; i > 0; i--) into.Add(start + m_endA!.Up * (m_visualExtensionA / extension * i));
        into.Add(start);
        foreach (var segment in m_segments)
        {
            if (segment != null) into.Add(segment.Owner.ToWorld(s_lowerEnd));
        }
    }

    public void SetRodRenderersVisible(bool visible)
    {
        foreach (var segment in m_segments)
        {
            if (segment != null) segment.Renderer.Enabled = visible;
        }
    }

    Vector3 StartPoint()
    {
        if (m_ends[0].Body != null) return AttachPointWorld(0);
        var first = m_segments.Find(static segment => segment != null);
        return first != null ? first.Owner.ToWorld(s_upperEnd) : Owner.Position;
    }
}

/// <summary>What one end of a <see cref="Rope"/> hangs from.</summary>
sealed class RopeEnd
{
    /// <summary>In cells.</summary>
    const float FallHeight = 0.25f;

    /// <summary>Tied to nothing, unless there is a <see cref="DynamicBody"/>.</summary>
    public bool IsFree;

    /// <summary>A body that moves. It takes precedence over the rope's own anchor.</summary>
    public Rigidbody? DynamicBody;

    /// <summary>Offset from that body's position, in world axes at the time the rope is built.</summary>
    public Vector3 Offset;

    /// <summary>The same in the body's own space: the point stays on the body however it turns.</summary>
    public Vector3 LocalOffset;

    /// <summary>What the rope is tied to: the moving body or the anchor. Null at a free end.</summary>
    public Rigidbody? Body;

    public Joint? Joint;

    /// <summary>The height of the moving body when the rope was built; null if there was none.</summary>
    public float? TiedHeight;

    public bool HasLostBody => !ReferenceEquals(Body, null) && Body == null;

    /// <summary>The toy has come down from where it was tied.</summary>
    public bool HasFallen => DynamicBody != null && DynamicBody.Owner.Position.Y < TiedHeight - FallHeight;

    /// <summary>The body is gone, and the rope hangs free.</summary>
    public void Sever()
    {
        if (Joint != null) Joint.Destroy();
        (DynamicBody, Body, Joint) = (null, null, null);
    }
}

/// <summary>How firmly the links of a rope hold together.</summary>
/// <param name="Spring">Force per unit of stretch.</param>
/// <param name="Damper">Force per unit of speed while stretched.</param>
/// <param name="MaxStretch">The most that two links can separate; 0 for no limit.</param>
/// <param name="BendSpring">Torque per radian that turns a link back to how it was laid out.</param>
/// <param name="IsRigid">The links don't give way at all.</param>
public readonly record struct RopeLink(
    float Spring, float Damper, float MaxStretch = 0, float BendSpring = 0, float BendDamper = 0, bool IsRigid = false);
