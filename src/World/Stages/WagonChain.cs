using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// A chain between two vehicles: from the front hook of the one behind to the rear hook of the one before. It hangs, swings
/// and draws tight by itself, and costs nothing while it rests.
/// </summary>
public sealed class WagonChain : Component
{
    /// <summary>Squared distance: a vehicle that moves further in one frame was teleported, and takes the chain along.</summary>
    const float TeleportDistance = 2.5f * 2.5f;

    /// <summary>Squared distance that a hook must move to wake the chain.</summary>
    const float WakeDistance = 0.0001f * 0.0001f;

    const float SleepSpeed = 0.05f;
    const int SleepFrames = 10;
    const float SubstepRate = 120;

    /// <summary>In seconds: a frame that takes longer counts as this long.</summary>
    const float MaxFrameStep = 0.05f;

    // Steps simulated to settle a chain before it is first shown.
    const int WarmupSteps = 240;
    const float WarmupDrag = 8;

    WagonHitch m_front = null!;
    WagonHitch m_rear = null!;
    MultiStageSettings m_settings = null!;
    SceneObject[] m_links = [];

    /// <summary>From a link's own origin to its middle.</summary>
    Vector3 m_linkCentre;

    Vector3 m_lastFront, m_lastRear;
    bool m_asleep;
    int m_quietFrames;
    Vector3[] m_nodes = [];

    /// <summary>The joints' positions a step ago; their velocity is implicit in the difference.</summary>
    Vector3[] m_previous = [];

    /// <summary>In seconds; 0 if the joints have no speed yet.</summary>
    float m_lastStep;

    public Shape Geometry { get; private set; }

    bool IsQuiet
    {
        get
        {
            if (m_lastStep <= 0) return false;
            float most = SleepSpeed * m_lastStep;
            for (int i = 1; i < m_nodes.Length - 1; i++)
            {
                if (Vector3.DistanceSquared(m_nodes[i], m_previous[i]) > most * most) return false;
            }

            return true;
        }
    }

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

    public static Shape Measure(WagonHitch front, WagonHitch rear, MultiStageSettings settings)
    {
        var size = Vector3.Abs(front.LinkMesh!.Bounds.Size * front.LinkScale);
        bool isBoat = front.Vehicle == VehicleKind.Boat;
        // The links of a chain reach into each other by their thickness, the pieces of a rope by their share.
        float pitch = MathF.Max(
            isBoat ? size.X * (1 - settings.RopeSegmentOverlap) : size.X - 2 * MathF.Min(size.Y, size.Z), 0.05f);
        float length = pitch * LinkCount(settings), floorOffset = isBoat ? 0 : MathF.Max(size.Y, size.Z) / 2;

        float frontHeight = front.FrontPoint.Y, rearHeight = rear.RearPoint.Y, rise = frontHeight - rearHeight;
        float lowest = MathF.Max(front.GroundY, rear.GroundY) + floorOffset + settings.ChainGroundClearance;
        float half = length / 2;
        float sag = float.IsNegativeInfinity(lowest) ? 0.6f * half : MathF.Min(frontHeight, rearHeight) - lowest;
        sag = Math.Clamp(sag, 0.05f * half, 0.9f * half);

        float restSpan;
        if (settings.ChainRestSpan > 0)
        {
            restSpan = length * settings.ChainRestSpan;
            sag = MathF.Max(MathF.Sqrt(MathF.Max(0, 0.375f * length * (length - restSpan))), sag);
        }
        else
        {
            float catenary = (half * half - sag * sag) / (2 * sag);
            restSpan = 2 * catenary * MathF.Asinh(half / catenary);
        }

        float taut = length * settings.ChainTautness, tautSpan = MathF.Sqrt(MathF.Max(0, taut * taut - rise * rise));
        float slant = MathF.Sqrt(MathF.Max(0, 1 - rise * rise / (length * length)));
        return new Shape(pitch, length, floorOffset, sag, MathF.Min(slant * restSpan, 0.95f * tautSpan), tautSpan);
    }

    static int LinkCount(MultiStageSettings settings) => Math.Max(settings.ChainLinks, 1);

    void HangAtRest(Vector3 front, Vector3 rear)
    {
        for (int i = 0; i < m_nodes.Length; i++)
        {
            float share = i / (m_nodes.Length - 1f);
            m_nodes[i] = Vector3.Lerp(front, rear, share) - new Vector3(0, 4 * Geometry.Sag * share * (1 - share), 0);
        }

        StopJoints();
        m_lastStep = 0;
        for (int i = 0; i < WarmupSteps; i++) Step(1 / SubstepRate, front, rear, WarmupDrag);
        StopJoints();
    }

    void Shift(Vector3 way)
    {
        foreach (ref var node in m_nodes.AsSpan()) node += way;
        foreach (ref var node in m_previous.AsSpan()) node += way;
    }

    void FallAsleep()
    {
        StopJoints();
        m_asleep = true;
    }

    void StopJoints() => m_nodes.CopyTo(m_previous, 0);

    /// <summary>The hooks are interpolated from their last positions across the substeps.</summary>
    void Simulate(Vector3 front, Vector3 rear, float seconds)
    {
        seconds = MathF.Min(seconds, MaxFrameStep);
        if (seconds <= 0)
        {
            Solve(front, rear);
            return;
        }

        // Without the small allowance a frame of exactly two steps could count as three.
        int steps = Math.Max(1, (int)MathF.Ceiling(seconds * SubstepRate - 1e-3f));
        for (int i = 1; i <= steps; i++)
        {
            float share = (float)i / steps;
            Step(seconds / steps, Vector3.Lerp(m_lastFront, front, share),
                Vector3.Lerp(m_lastRear, rear, share), m_settings.ChainDrag);
        }
    }

    void Step(float seconds, Vector3 front, Vector3 rear, float drag)
    {
        float kept = MathF.Exp(-drag * seconds);
        if (m_lastStep > 0) kept *= seconds / m_lastStep;
        var fall = Physics.Gravity * (seconds * seconds);
        for (int i = 1; i < m_nodes.Length - 1; i++)
        {
            var node = m_nodes[i];
            m_nodes[i] += kept * (node - m_previous[i]) + fall;
            m_previous[i] = node;
        }

        m_lastStep = seconds;
        Solve(front, rear);
    }

    /// <summary>The joints hold together against pulls only, and don't sink into the ground.</summary>
    void Solve(Vector3 front, Vector3 rear)
    {
        int last = m_nodes.Length - 1;
        (m_nodes[0], m_nodes[last]) = (front, rear);
        int passes = Math.Max(m_settings.ChainIterations, 1);
        for (int pass = 0; pass < passes; pass++)
        {
            // Alternates the direction, so that neither end pulls harder.
            for (int i = 0; i < last; i++) Relax(pass % 2 == 0 ? i : last - 1 - i);
        }

        StayAboveGround();
    }

    /// <summary>Draws two joints together that are too far apart. The hooks stay where they are.</summary>
    void Relax(int i)
    {
        float weightA = i == 0 ? 0 : 1, weightB = i + 1 == m_nodes.Length - 1 ? 0 : 1, weight = weightA + weightB;
        var way = m_nodes[i + 1] - m_nodes[i];
        float distance = way.Length();
        if (weight == 0 || distance <= Geometry.Pitch) return;
        way *= (distance - Geometry.Pitch) / (weight * distance);
        m_nodes[i] += weightA * way;
        m_nodes[i + 1] -= weightB * way;
    }

    void StayAboveGround()
    {
        float floor = MathF.Max(m_front.GroundY, m_rear.GroundY) + Geometry.FloorOffset;
        if (float.IsNegativeInfinity(floor)) return;
        for (int i = 1; i < m_nodes.Length - 1; i++)
        {
            ref var node = ref m_nodes[i];
            if (node.Y >= floor) continue;
            node.Y = floor;
            var rubbed = (m_previous[i] + node) / 2;
            m_previous[i] = new Vector3(rubbed.X, floor, rubbed.Z);
        }
    }

    /// <param name="Pitch">From joint to joint.</param>
    /// <param name="Length">Of the whole chain.</param>
    /// <param name="FloorOffset">How high above the ground joints lie at least.</param>
    /// <param name="Sag">How deep the chain hangs at rest.</param>
    /// <param name="NeutralSpan">How far apart the hooks are then, seen from above.</param>
    /// <param name="TautSpan">How far apart they are when the chain draws tight.</param>
    public readonly record struct Shape(
        float Pitch, float Length, float FloorOffset, float Sag, float NeutralSpan, float TautSpan)
    {
        /// <summary>How far one vehicle can go before it pulls the other.</summary>
        public float Slack => MathF.Max(0, TautSpan - NeutralSpan);
    }
}
