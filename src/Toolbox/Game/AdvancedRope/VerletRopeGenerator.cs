using System.Numerics;
using Engine.Drawing;

namespace AdvancedRope;

/// <summary>
/// A rope of points instead of bodies: cheap, never torn, and drawn as a tube. It can be pinned, tied to bodies, which it
/// pulls at, and to other ropes, and it can lie on things and push them.
/// </summary>
public sealed partial class VerletRopeGenerator : Component
{
    /// <summary>Ends closer together than this need another way to lay the rope out.</summary>
    const float LeastLength = 0.01f;

    const float DefaultLength = 5;

    readonly List<RopeNode> m_nodes = [];

    /// <summary>Rest distance between two neighbouring points.</summary>
    float m_segmentLength;

    RopeMesh? m_ropeMesh;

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
        m_ignoreColliders.Clear();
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

        Ignore(ConnectedBodyStart);
        Ignore(ConnectedBodyEnd);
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

    /// <summary>Negative numbers count from the end; null for a point that the rope doesn't have.</summary>
    RopeNode? NodeAt(int index)
    {
        if (index < 0) index += m_nodes.Count;
        return index >= 0 && index < m_nodes.Count ? m_nodes[index] : null;
    }
}
