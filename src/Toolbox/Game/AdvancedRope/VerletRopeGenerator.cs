using System.Collections;
using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace AdvancedRope;

/// <summary>
/// A rope of points instead of bodies: cheap, never torn, and drawn as a tube. It can be pinned, tied to bodies, which it
/// pulls at, and to other ropes, and it can lie on things and push them. Points are numbered; -1 is the last one.
/// </summary>
public sealed class VerletRopeGenerator : Component
{
    /// <summary>Ends closer together than this need another way to lay the rope out.</summary>
    const float LeastLength = 0.01f;

    const float DefaultLength = 5;

    /// <summary>Distance at which a flying end counts as attached.</summary>
    const float Arrived = 0.01f;

    readonly List<RopeNode> m_nodes = [];
    readonly RopeCollisions m_collisions;

    /// <summary>Rest distance between two neighbouring points.</summary>
    float m_segmentLength;

    RopeMesh? m_ropeMesh;

    /// <summary>The routine that flies the rope's start to a body.</summary>
    Routine? m_approach;

    public VerletRopeGenerator() => m_collisions = new RopeCollisions(this, m_nodes);

    [Authored] public bool InitializeOnStart { get; set; }

    /// <summary>The rope moves and is drawn.</summary>
    [Authored] public bool IsOn { get; private set; } = true;

    [Authored] public Vector3 RopeStartPoint { get; set; }

    [Authored] public Vector3 RopeEndPoint { get; set; }

    /// <summary>From 0, two points, to 1, a point every two radii.</summary>
    [Authored] public float RopeResolution { get; set; } = 0.5f;

    [Authored] public float RopeRadius { get; set; } = 0.1f;

    [Authored] public PinConfiguration[] InitialPinPoints { get; set; } = [];

    /// <summary>The tube's sides.</summary>
    [Authored] public int MeshRadialSegments { get; set; } = 8;

    /// <summary>How often the texture repeats along the tube.</summary>
    [Authored] public float MeshTextureTiling { get; set; } = 1;

    [Authored] public Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>The share of their speed that points lose in a step.</summary>
    [Authored] public float AirFriction { get; set; } = 0.1f;

    /// <summary>The share of a length error that one solver iteration corrects.</summary>
    [Authored] public float Stiffness { get; set; } = 1;

    /// <summary>Solver iterations per step: more make the rope stretch less.</summary>
    [Authored] public int ConstraintIterations { get; set; } = 8;

    /// <summary>How hard a stretched rope pulls at the bodies that it is tied to.</summary>
    [Authored] public float RigidbodyInteractionForce { get; set; } = 10;

    [Authored] public bool EnableCollisions { get; set; } = true;

    /// <summary>What the rope can lie on.</summary>
    [Authored] public LayerMask CollisionLayer { get; set; }

    /// <summary>The rope can't pass through itself.</summary>
    [Authored] public bool EnableSelfCollision { get; set; }

    /// <summary>How hard the rope presses on bodies.</summary>
    [Authored] public float CollisionPushPower { get; set; } = 5;

    /// <summary>Friction as a share of the push.</summary>
    [Authored] public float ContactFriction { get; set; } = 0.5f;

    [Authored] public Rigidbody? ConnectedBodyStart { get; private set; }

    [Authored] public Rigidbody? ConnectedBodyEnd { get; private set; }

    public IReadOnlyList<RopeNode> Nodes => m_nodes;

    public override void OnEnable()
    {
        if (IsOn) VerletPhysics.RegisterRopeGenerator(this);
    }

    public override void OnStart()
    {
        if (InitializeOnStart && IsOn) InitializeRope();
    }

    public override void OnPhysicsStep()
    {
        if (IsOn && m_nodes.Count >= 2) Simulate();
    }

    public override void OnLateUpdate()
    {
        if (!IsOn) return;
        if (m_ropeMesh == null) InitializeRope();
        m_ropeMesh!.UpdateMeshVertices();
    }

    public override void OnDisable() => VerletPhysics.UnregisterRopeGenerator(this);

    public override void OnDestroy()
    {
        foreach (var node in m_nodes) node.Disconnect();
        m_ropeMesh?.ClearMesh();
    }

    public void Enable()
    {
        if (IsOn && m_ropeMesh != null) return;
        if (Owner.IsActive) VerletPhysics.RegisterRopeGenerator(this);
        InitializeRope();
        IsOn = true;
    }

    public void Disable()
    {
        VerletPhysics.UnregisterRopeGenerator(this);
        m_ropeMesh?.ClearMesh();
        m_ropeMesh = null;
        IsOn = false;
    }

    /// <summary>Lays the rope out anew, straight from start to end.</summary>
    public void InitializeRope()
    {
        m_ropeMesh?.ClearMesh();
        m_nodes.Clear();
        m_collisions.StopIgnoringAll();
        if (Vector3.Distance(RopeStartPoint, RopeEndPoint) < LeastLength)
            RopeEndPoint = RopeStartPoint + Vector3.UnitZ * DefaultLength;
        float length = Vector3.Distance(RopeStartPoint, RopeEndPoint);
        int most = (int)MathF.Floor(length / MathF.Max(2 * RopeRadius, 0.001f));
        int count = (int)MathF.Round(2 + (most - 2) * Math.Clamp(RopeResolution, 0, 1));
        m_segmentLength = length / Math.Max(count - 1, 1);
        for (int i = 0; i < count; i++)
            m_nodes.Add(new RopeNode(Vector3.Lerp(RopeStartPoint, RopeEndPoint, i / MathF.Max(count - 1, 1))));
        foreach (var pin in InitialPinPoints)
        {
            if (pin.TargetTransform != null) PinNode(pin.NodeIndex, pin.TargetTransform, pin.LocalPos);
        }

        m_collisions.Ignore(ConnectedBodyStart);
        m_collisions.Ignore(ConnectedBodyEnd);
        m_ropeMesh = new RopeMesh(this, Owner.GetOrAdd<MeshRenderer>(), MeshRadialSegments, MeshTextureTiling);
        m_ropeMesh.SetupRopeMesh();
    }

    /// <summary>Adds a point near the start.</summary>
    public void IncreaseLength()
    {
        if (m_nodes.Count < 2) return;
        m_nodes.Insert(1, new RopeNode((m_nodes[0].Position + m_nodes[1].Position) / 2));
        m_ropeMesh?.SetupRopeMesh();
    }

    /// <summary>Takes away the first point that nothing holds, other than the ends.</summary>
    public void DecreaseLength()
    {
        for (int i = 1; i < m_nodes.Count - 1; i++)
        {
            if (m_nodes[i].IsPinned || m_nodes[i].ConnectedNode != null) continue;
            m_nodes.RemoveAt(i);
            m_ropeMesh?.SetupRopeMesh();
            return;
        }
    }

    public void PinNode(int index, SceneObject target, Vector3 localOffset = default)
    {
        var node = NodeAt(index);
        if (node == null) return;
        node.PinTo(target, localOffset);
        if (node == m_nodes[0]) RopeStartPoint = target.Position;
        if (node == m_nodes[^1]) RopeEndPoint = target.Position;
    }

    public void UnpinNode(int index)
    {
        var node = NodeAt(index);
        if (node == null) return;
        node.Unpin();
        if (node == m_nodes[0]) RopeStartPoint = Owner.Position;
        if (node == m_nodes[^1]) RopeEndPoint = Owner.Position + Vector3.UnitZ * DefaultLength;
    }

    public void ConnectStartRigidbody(Rigidbody connectedRb, Vector3 localPos = default)
    {
        StopApproach();
        m_collisions.StopIgnoring(ConnectedBodyStart);
        ConnectedBodyStart = connectedRb;
        m_collisions.Ignore(connectedRb);
        PinNode(0, connectedRb.Owner, localPos);
    }

    /// <summary>The start flies to the body first, in about that many seconds.</summary>
    public void ConnectStartRigidbody(Rigidbody connectedRb, Vector3 localPos, float time)
    {
        StopApproach();
        m_collisions.StopIgnoring(ConnectedBodyStart);
        ConnectedBodyStart = null;
        if (m_nodes.Count == 0) return;
        m_nodes[0].Unpin();
        m_nodes[0].IsPinned = true;
        m_approach = StartRoutine(Approach(connectedRb, localPos, time));
    }

    public void ConnectEndRigidbody(Rigidbody connectedRb, Vector3 localPos = default)
    {
        m_collisions.StopIgnoring(ConnectedBodyEnd);
        ConnectedBodyEnd = connectedRb;
        m_collisions.Ignore(connectedRb);
        PinNode(-1, connectedRb.Owner, localPos);
    }

    public void DisconnectStartRigidbody()
    {
        StopApproach();
        if (ConnectedBodyStart == null) return;
        m_collisions.StopIgnoring(ConnectedBodyStart);
        ConnectedBodyStart = null;
        UnpinNode(0);
    }

    public void DisconnectEndRigidbody()
    {
        if (ConnectedBodyEnd == null) return;
        m_collisions.StopIgnoring(ConnectedBodyEnd);
        ConnectedBodyEnd = null;
        UnpinNode(-1);
    }

    /// <summary>Ties two points together; the ropes then pull at each other.</summary>
    public void ConnectToOtherRope(
        int myNodeIndex, VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default)
    {
        if (targetRope == null) return;
        var (mine, theirs) = (NodeAt(myNodeIndex), targetRope.NodeAt(targetNodeIndex));
        if (mine == null || theirs == null) return;
        if (theirs == targetRope.m_nodes[0]) targetRope.DisconnectStartRigidbody();
        if (theirs == targetRope.m_nodes[^1]) targetRope.DisconnectEndRigidbody();
        mine.ConnectToNode(theirs, connectionOffset);
        theirs.ConnectToNode(mine, -connectionOffset);
    }

    public void ConnectStartToOtherRope(
        VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default) =>
        ConnectToOtherRope(0, targetRope, targetNodeIndex, connectionOffset);

    public void ConnectEndToOtherRope(VerletRopeGenerator? targetRope, int targetNodeIndex, Vector3 connectionOffset = default) =>
        ConnectToOtherRope(-1, targetRope, targetNodeIndex, connectionOffset);

    public void DisconnectFromOtherRope(int myNodeIndex)
    {
        var node = NodeAt(myNodeIndex);
        if (node != null && node.ConnectedNode != null) node.Disconnect();
    }

    public bool Raycast(in Ray ray, out RopeHitInfo hitInfo, float maxDistance = float.PositiveInfinity)
    {
        hitInfo = default;
        for (int i = 0; i + 1 < m_nodes.Count; i++)
        {
            float gap = SquaredGap(ray, m_nodes[i].Position, m_nodes[i + 1].Position, out float ratio, out float distance);
            if (gap > RopeRadius * RopeRadius || distance <= 0 || distance >= maxDistance) continue;
            maxDistance = distance;
            int nearest = ratio < 0.5f ? i : i + 1;
            hitInfo = new RopeHitInfo(true, this, ray.At(distance), nearest, m_nodes[nearest].Position, distance, ratio);
        }

        return hitInfo.DidHit;
    }

    /// <summary>Negative numbers count from the end; null for a point that the rope doesn't have.</summary>
    RopeNode? NodeAt(int index)
    {
        if (index < 0) index += m_nodes.Count;
        return index >= 0 && index < m_nodes.Count ? m_nodes[index] : null;
    }

    void Simulate()
    {
        MoveNodes(Gravity * (Time.PhysicsStep * Time.PhysicsStep));
        for (int pass = 0; pass < ConstraintIterations; pass++)
        {
            ApplyConstraints();
            ApplyInterRopeConnection();
            if (EnableCollisions) m_collisions.Resolve();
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

    IEnumerator Approach(Rigidbody body, Vector3 localPos, float time)
    {
        float distance = Vector3.Distance(m_nodes[0].Position, body.Owner.ToWorld(localPos));
        float step = time > 0.01f ? Time.PhysicsStep * distance / time : distance;
        while (body != null && distance > Arrived)
        {
            var node = m_nodes[0];
            var way = body.Owner.ToWorld(localPos) - node.Position;
            distance = way.Length();
            node.Place(distance > step ? node.Position + way * (step / distance) : node.Position + way);
            distance -= step;
            yield return Wait.ForPhysicsStep;
        }

        m_approach = null;
        if (body != null) ConnectStartRigidbody(body, localPos);
        else m_nodes[0].Unpin();
    }

    void StopApproach()
    {
        if (m_approach == null) return;
        m_approach.Stop();
        m_approach = null;
    }

    /// <summary>The squared distance between a ray and a line segment at their closest points.</summary>
    /// <param name="ratio">Where that is on the line, from 0 to 1.</param>
    /// <param name="distance">Where that is on the ray.</param>
    static float SquaredGap(in Ray ray, Vector3 from, Vector3 to, out float ratio, out float distance)
    {
        Vector3 line = to - from, offset = ray.Origin - from;
        float length = line.LengthSquared(), along = Vector3.Dot(line, ray.Direction);
        float p = Vector3.Dot(offset, line), q = Vector3.Dot(offset, ray.Direction), spread = length - along * along;
        if (spread >= 1e-6f) ratio = (p - q * along) / spread;
        else if (length < along) ratio = q / along;
        else ratio = length > 0 ? p / length : 0;
        ratio = Math.Clamp(ratio, 0, 1);
        var point = from + line * ratio;
        distance = MathF.Max(Vector3.Dot(point - ray.Origin, ray.Direction), 0);
        return Vector3.DistanceSquared(point, ray.At(distance));
    }
}
