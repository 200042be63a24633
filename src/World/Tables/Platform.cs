using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// What toys stand on. It can turn, and go to and fro along each of its axes; bodies on it read its velocity.
/// </summary>
public class Platform : Entity
{
    /// <summary>The first step that isn't held only starts the clock.</summary>
    const float StartDelay = 0.001f;

    /// <summary>Squared; below it the toys on the platform need no help to ride along.</summary>
    const float LeastPush = 0.01f;

    const float DefaultPoleLength = 1.5f;

    static readonly Dictionary<Rigidbody, Platform> s_byRigidbody = [];
    static readonly List<Platform> s_alive = new(4);

    /// <summary>What moves, within the platform's tree. Without it the platform stands still.</summary>
    [Authored] Rigidbody? m_rb;

    [Authored] bool m_rotate;

    /// <summary>In the platform's own axes.</summary>
    [Authored] Vector3 m_rotateAxis = Vector3.UnitZ;

    /// <summary>In degrees a second.</summary>
    [Authored] float m_rotateSpeed = 30;

    [Authored] Oscillation m_moveX = new();
    [Authored] Oscillation m_moveY = new() { Min = 0, Max = 2 };
    [Authored] Oscillation m_moveZ = new();

    /// <summary>
    /// Seconds from rest to full speed at the ends of the travel; 0 turns at once. Gentle turns leave toys standing.
    /// </summary>
    [Authored] float m_directionEaseTime = 0.5f;

    /// <summary>Seconds until everything runs at full speed when the level begins.</summary>
    [Authored] float m_startupTime = 1;

    /// <summary>Lies at the foot of the pole. The first mesh on or below it is the pole.</summary>
    [Authored] SceneObject? m_polePivot;

    /// <summary>The pole carries a rail and stays where it is: the platform slides along it.</summary>
    [Authored] bool m_hasRail;

    Vector3 m_baseLocalPosition;
    Quaternion m_baseLocalRotation = Quaternion.Identity;
    Quaternion m_spin = Quaternion.Identity;
    Stroke m_x, m_y, m_z;
    float m_elapsed;
    Vector3 m_previousPosition;
    Quaternion m_previousRotation;
    bool m_hasPrevious;
    float m_poleLength = DefaultPoleLength;
    float m_poleRise;
    SceneObject? m_poleRoot;
    Quaternion m_poleBaseRotation;
    Vector3 m_poleShift;
    bool m_poleRootIsKnown;

    /// <summary>All enabled platforms.</summary>
    public static IReadOnlyList<Platform> Alive => s_alive;

    /// <summary>The object that moves.</summary>
    public SceneObject DrivenTransform => m_rb != null ? m_rb.Owner : Owner;

    /// <summary>The body's physics position, against which a toy's rest on it is judged.</summary>
    public Vector3 FramePosition => m_rb != null ? m_rb.Position : Owner.Position;

    public Quaternion FrameRotation => m_rb != null ? m_rb.Rotation : Owner.Rotation;

    public bool IsRotating => m_rotate;

    public bool MovesHorizontally => m_moveX.Enabled || m_moveZ.Enabled;

    public bool MovesVertically => m_moveY.Enabled;

    public bool Animated => m_rotate || MovesHorizontally || MovesVertically;

    /// <summary>How far it goes to each side from where it was placed.</summary>
    public Bounds Travel => new(
        new Vector3(m_moveX.Reach.Min, m_moveY.Reach.Min, m_moveZ.Reach.Min),
        new Vector3(m_moveX.Reach.Max, m_moveY.Reach.Max, m_moveZ.Reach.Max));

    /// <summary>In the last physics step, in world space.</summary>
    public Vector3 LinearVelocity { get; set; }

    /// <summary>In radians a second.</summary>
    public Vector3 AngularVelocity { get; set; }

    /// <summary>Toys that stood on the platform may slide off it.</summary>
    internal bool IsTilting => (AngularVelocity with { Y = 0 }).LengthSquared() > 1e-4f;

    /// <summary>How many toys ride along, and since when on the physics clock none of them has been disturbed.</summary>
    internal (int Toys, double Since) Calm { get; set; }

    /// <summary>The root of the pole; null if the platform has none.</summary>
    public SceneObject? PoleRoot
    {
        get
        {
            if (!m_poleRootIsKnown) ResolvePoleRoot();
            return m_poleRoot;
        }
    }

    public static bool FromRigidbody(Rigidbody? body, [NotNullWhen(true)] out Platform? platform)
    {
        platform = null;
        return body != null && s_byRigidbody.TryGetValue(body, out platform);
    }

    public override void OnEnable()
    {
        if (m_rb != null) s_byRigidbody[m_rb] = this;
        s_alive.Add(this);
        ForgetMotion();
    }

    public override void OnDisable()
    {
        if (!ReferenceEquals(m_rb, null)) s_byRigidbody.Remove(m_rb);
        s_alive.Remove(this);
    }

    public override void OnStart()
    {
        if (m_rb == null) return;
        BeginMotion(m_rb);
        m_poleLength = MeasurePoleLength();
    }

    public override void OnPhysicsStep()
    {
        if (m_rb != null && Animated && !Physics.IsSteppedByScript) Move(m_rb);
    }

    /// <summary>The velocity of something that stands at a point of the world and rides along.</summary>
    public Vector3 PointVelocity(Vector3 worldPoint) =>
        LinearVelocity + Vector3.Cross(AngularVelocity, worldPoint - FramePosition);

    void BeginMotion(Rigidbody body)
    {
        (m_x, m_y, m_z) = (new Stroke(m_moveX), new Stroke(m_moveY), new Stroke(m_moveZ));
        m_baseLocalPosition = body.Owner.LocalPosition;
        m_baseLocalRotation = m_spin = body.Owner.LocalRotation;
        m_hasPrevious = false;
        m_elapsed = 0;
    }

    /// <summary>Resets the measured motion: a stage that is held may be carried elsewhere, which is no speed of its own.</summary>
    void ForgetMotion()
    {
        m_hasPrevious = false;
        LinearVelocity = AngularVelocity = Vector3.Zero;
    }

    void Move(Rigidbody body)
    {
        if (Level.IsHeld(Owner))
        {
            ForgetMotion();
            return;
        }

        float seconds = Time.PhysicsStep;
        bool isFirst = m_elapsed < StartDelay;
        m_elapsed += seconds;
        if (isFirst) return;

        float speedShare = m_startupTime > 0 ? Mathx.SmoothStep((m_elapsed - StartDelay) / m_startupTime) : 1;
        var way = new Vector3(
            m_x.Move(m_moveX, m_directionEaseTime, speedShare, seconds),
            m_y.Move(m_moveY, m_directionEaseTime, speedShare, seconds),
            m_z.Move(m_moveZ, m_directionEaseTime, speedShare, seconds));
        ApplyPoleScale(way.Y);
        if (m_rotate) Turn(speedShare * m_rotateSpeed * seconds);

        var position = m_baseLocalPosition + Vector3.Transform(way, m_baseLocalRotation);
        var rotation = m_spin;
        var parent = body.Owner.Parent;
        if (parent != null) (position, rotation) = (parent.ToWorld(position), parent.Rotation * rotation);
        TakePoleAlong(way);
        var (push, turnPush) = MeasureMotion(position, rotation, seconds);
        body.MoveTo(position, rotation);
        if (MathF.Max(MathF.Max(push.LengthSquared(), turnPush.LengthSquared()), AngularVelocity.LengthSquared()) > LeastPush)
            Obstacle.StabilizeIsland(this, push, turnPush, AngularVelocity, body.Position);
    }

    void Turn(float degrees)
    {
        var axis = m_rotateAxis.LengthSquared() > 1e-6f ? Vector3.Normalize(m_rotateAxis) : Vector3.UnitZ;
        m_spin = Quaternion.Normalize(m_spin * Quaternion.CreateFromAxisAngle(axis, degrees * Angles.ToRadians));
    }

    /// <summary>Updates the velocities and returns the accelerations.</summary>
    (Vector3 Linear, Vector3 Angular) MeasureMotion(Vector3 position, Quaternion rotation, float seconds)
    {
        (Vector3, Vector3) change = default;
        if (m_hasPrevious)
        {
            var linear = (position - m_previousPosition) / seconds;
            var angular = TurnBetween(m_previousRotation, rotation) / seconds;
            change = ((linear - LinearVelocity) / seconds, (angular - AngularVelocity) / seconds);
            (LinearVelocity, AngularVelocity) = (linear, angular);
        }

        (m_previousPosition, m_previousRotation, m_hasPrevious) = (position, rotation, true);
        return change;
    }

    /// <summary>The rotation vector (axis times angle in radians) along the shorter arc.</summary>
    static Vector3 TurnBetween(Quaternion from, Quaternion to)
    {
        var turn = to * Quaternion.Conjugate(from);
        if (turn.W < 0) turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        float sine = axis.Length();
        return sine > 1e-6f ? axis * (2 * MathF.Atan2(sine, turn.W) / sine) : Vector3.Zero;
    }

    public void SetPoleVisible(bool visible)
    {
        if (PoleRoot != null) PoleRoot.SetActive(visible);
    }

    /// <summary>Lengthens the pole down to a height in the world. It never gets shorter.</summary>
    public void EnsurePoleReaches(float footWorldY)
    {
        var pole = FindPole();
        if (m_polePivot == null || pole == null || pole.Mesh == null) return;
        var node = pole.Owner;
        if (node.Parent != m_polePivot || MathF.Abs(node.LocalRotation.W) < 0.9999999f) return;
        SetPoleScale(1);
        var bounds = pole.Mesh.Bounds;
        var lowest = node.ToWorld(bounds.Center with { Y = bounds.Min.Y });
        float bottom = HeightBesidePivot(lowest);
        float top = HeightBesidePivot(node.ToWorld(bounds.Center with { Y = bounds.Max.Y }));
        float foot = HeightBesidePivot(lowest with { Y = footWorldY });
        if (bottom > foot + 0.001f && top - bottom > 0.001f)
        {
            float ratio = (top - foot) / (top - bottom);
            float scale = node.LocalScale.Y;
            node.LocalScale = node.LocalScale with { Y = ratio * scale };
            node.LocalPosition += new Vector3(0, bottom - foot + (1 - ratio) * bounds.Max.Y * scale, 0);
            m_polePivot.LocalPosition -= new Vector3(0, bottom - foot, 0);
            m_poleLength = MeasurePoleLength();
        }

        ApplyPoleScale(m_poleRise);
    }

    void ResolvePoleRoot()
    {
        m_poleRootIsKnown = true;
        if (m_polePivot == null) return;
        var stop = m_rb != null ? m_rb.Owner.Parent : Owner;
        m_poleRoot = m_polePivot;
        while (m_poleRoot.Parent != null && m_poleRoot.Parent != stop && m_poleRoot.Parent != Owner)
            m_poleRoot = m_poleRoot.Parent;
        m_poleBaseRotation = m_poleRoot.LocalRotation;
    }

    MeshRenderer? FindPole() => m_polePivot != null ? m_polePivot.GetBelow<MeshRenderer>(includeInactive: true) : null;

    float MeasurePoleLength()
    {
        var pole = FindPole();
        if (m_polePivot == null || pole == null || pole.Mesh == null) return DefaultPoleLength;
        SetPoleScale(1);
        var bounds = pole.Mesh.Bounds;
        float length = HeightBesidePivot(pole.Owner.ToWorld(bounds.Center with { Y = bounds.Max.Y }))
            - m_polePivot.LocalPosition.Y;
        return length > 0.001f ? length : DefaultPoleLength;
    }

    /// <summary>The height of a world point in the space of the pivot's parent.</summary>
    float HeightBesidePivot(Vector3 worldPoint) =>
        m_polePivot!.Parent != null ? m_polePivot.Parent.ToLocal(worldPoint).Y : worldPoint.Y;

    void ApplyPoleScale(float rise)
    {
        m_poleRise = rise;
        if (m_polePivot != null) SetPoleScale(MathF.Max(0, (m_poleLength + rise) / m_poleLength));
    }

    void SetPoleScale(float scale) => m_polePivot!.LocalScale = m_polePivot.LocalScale with { Y = scale };

    /// <summary>The pole's foot stays on the ground while the platform goes sideways, or turns like a carousel.</summary>
    void TakePoleAlong(Vector3 way)
    {
        if (m_hasRail || PoleRoot == null || m_poleRoot!.IsBelow(DrivenTransform)) return;
        var shift = Vector3.Transform(way with { Y = 0 }, m_baseLocalRotation);
        m_poleRoot.LocalPosition += shift - m_poleShift;
        m_poleShift = shift;
        bool isCarousel = m_rotate && m_rotateAxis is { X: 0, Z: 0 };
        if (isCarousel) m_poleRoot.LocalRotation = m_spin * Quaternion.Conjugate(m_baseLocalRotation) * m_poleBaseRotation;
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        if (m_rotate)
        {
            data["rotate"] = true;
            data["rotSpeed"] = m_rotateSpeed;
            data["rotAxis"] = m_rotateAxis.ToJson();
        }

        Write(data, "moveX", m_moveX);
        Write(data, "moveY", m_moveY);
        Write(data, "moveZ", m_moveZ);
        if (MovesHorizontally || MovesVertically) data["easeTime"] = m_directionEaseTime;
        if (Animated) data["startup"] = m_startupTime;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data == null) return;
        m_rotate = data.ReadBool("rotate", m_rotate);
        m_rotateSpeed = data.ReadFloat("rotSpeed", m_rotateSpeed);
        m_rotateAxis = data.ReadVector("rotAxis", m_rotateAxis);
        Read(data, "moveX", m_moveX);
        Read(data, "moveY", m_moveY);
        Read(data, "moveZ", m_moveZ);
        m_directionEaseTime = data.ReadFloat("easeTime", m_directionEaseTime);
        m_startupTime = data.ReadFloat("startup", m_startupTime);
    }

    static void Write(JsonObject data, string key, Oscillation way)
    {
        if (!way.Enabled) return;
        data[key] = new JsonObject { ["min"] = way.Min, ["max"] = way.Max, ["speed"] = way.Speed, ["dir"] = way.Direction };
    }

    /// <summary>An oscillation whose key is present is enabled.</summary>
    static void Read(JsonObject data, string key, Oscillation way)
    {
        if (data[key] is not JsonObject values) return;
        way.Enabled = true;
        way.Min = values.ReadFloat("min", way.Min);
        way.Max = values.ReadFloat("max", way.Max);
        way.Speed = values.ReadFloat("speed", way.Speed);
        way.Direction = values.ReadFloat("dir", way.Direction) < 0 ? -1 : 1;
    }
}
