using System.Numerics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// A chain between two vehicles: from the front hook of the one behind to the rear hook of the one before. It hangs, swings
/// and draws tight by itself, and costs nothing while it rests.
/// </summary>
public sealed partial class WagonChain : Component
{
    /// <summary>Squared distance: a vehicle that moves further in one frame was teleported, and takes the chain along.</summary>
    const float TeleportDistance = 2.5f * 2.5f;

    /// <summary>Squared distance that a hook must move to wake the chain.</summary>
    const float WakeDistance = 0.0001f * 0.0001f;

    const float SleepSpeed = 0.05f;
    const int SleepFrames = 10;

    WagonHitch m_front = null!;
    WagonHitch m_rear = null!;
    MultiStageSettings m_settings = null!;
    SceneObject[] m_links = [];

    /// <summary>From a link's own origin to its middle.</summary>
    Vector3 m_linkCentre;

    Vector3 m_lastFront, m_lastRear;
    bool m_asleep;
    int m_quietFrames;

    public Shape Geometry { get; private set; }

    public static WagonChain Create(
        SceneObject parent, string name, WagonHitch front, WagonHitch rear, MultiStageSettings settings)
    {
        var chain = new SceneObject(name, parent).Add<WagonChain>();
        chain.Init(front, rear, settings);
        return chain;
    }

    /// <summary>Lets the chain come to rest between where its vehicles stand now.</summary>
    public void ResetShape()
    {
        if (m_front == null || m_rear == null) return;
        (m_lastFront, m_lastRear) = (m_front.FrontPoint, m_rear.RearPoint);
        HangAtRest(m_lastFront, m_lastRear);
        PlaceLinks();
        m_quietFrames = 0;
        m_asleep = true;
    }

    public override void OnLateUpdate()
    {
        if (m_front == null || m_rear == null)
        {
            Owner.SetActive(false);
            return;
        }

        Vector3 front = m_front.FrontPoint, rear = m_rear.RearPoint, frontWay = front - m_lastFront, rearWay = rear - m_lastRear;
        float furthest = MathF.Max(frontWay.LengthSquared(), rearWay.LengthSquared());
        bool moved = furthest >= WakeDistance;
        if (!moved && m_asleep) return;
        m_asleep = false;
        if (furthest > TeleportDistance)
        {
            Shift((frontWay + rearWay) / 2);
            (m_lastFront, m_lastRear) = (front, rear);
        }

        Simulate(front, rear, Time.Delta);
        (m_lastFront, m_lastRear) = (front, rear);
        PlaceLinks();
        if (moved || !IsQuiet) m_quietFrames = 0;
        else if (++m_quietFrames >= SleepFrames) FallAsleep();
    }

    void Init(WagonHitch front, WagonHitch rear, MultiStageSettings settings)
    {
        (m_front, m_rear, m_settings) = (front, rear, settings);
        Geometry = Measure(front, rear, settings);
        int count = LinkCount(settings);
        m_nodes = new Vector3[count + 1];
        m_previous = new Vector3[count + 1];
        m_linkCentre = front.LinkMesh!.Bounds.Center * front.LinkScale;
        if (front.LinkMaterials.Length == 0) Log.Warning($"[WagonChain] {Owner.Name}: no link materials on the hitch.");
        var looks = front.StaticLink != null ? front.StaticLink : rear.StaticLink;
        m_links = new SceneObject[count];
        for (int i = 0; i < count; i++) m_links[i] = CreateLink(i, looks);
        ResetShape();
    }

    /// <param name="looks">The renderer whose shadow settings the link copies.</param>
    SceneObject CreateLink(int index, MeshRenderer? looks)
    {
        int layer = (looks != null ? looks.Owner : m_front.Owner).Layer;
        var link = new SceneObject($"Link {index + 1}", Owner) { Layer = layer, LocalScale = m_front.LinkScale };
        var renderer = link.Add<MeshRenderer>();
        (renderer.Mesh, renderer.Materials) = (m_front.LinkMesh, m_front.LinkMaterials);
        if (looks != null) (renderer.Shadows, renderer.ReceivesShadows) = (looks.Shadows, looks.ReceivesShadows);
        return link;
    }

    /// <summary>The links of a chain are alternately turned by 90 degrees; those of a rope aren't.</summary>
    void PlaceLinks()
    {
        for (int i = 0; i < m_links.Length; i++)
        {
            var direction = Direction(m_nodes[i], m_nodes[i + 1]);
            if (direction == default) direction = Direction(m_lastFront, m_lastRear);
            var up = Vector3.UnitY - direction.Y * direction;
            if (up.LengthSquared() < 1e-6f) up = Vector3.UnitZ - direction.Z * direction;
            up = Vector3.Normalize(up);
            float roll = m_front.LinkRoll + (m_front.Vehicle == VehicleKind.Wagon && i % 2 == 1 ? 90 : 0);
            var rotation = Angles.LookRotation(Vector3.Cross(direction, up), up)
                * Quaternion.CreateFromAxisAngle(Vector3.UnitX, roll * Angles.ToRadians);
            m_links[i].SetPlace((m_nodes[i] + m_nodes[i + 1]) / 2 - Vector3.Transform(m_linkCentre, rotation), rotation);
        }
    }

    static Vector3 Direction(Vector3 from, Vector3 to)
    {
        var way = to - from;
        float length = way.Length();
        return length > 1e-5f ? way / length : default;
    }
}
