using System.Numerics;
using Engine.Logging;
using Engine.Objects;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// Makes an object a rigid body. All colliders on and below the object belong to it, down to the next body. Moving the object, or
/// an ancestor, carries the body along and leaves its velocity alone. Resting bodies fall asleep after a second, an island at a
/// time, and cost nothing until woken.
/// </summary>
public sealed class Rigidbody : Component
{
    const float LeastMass = 1e-4f;

    /// <summary>Slower kinematic bodies than this stop; far below what a player could see.</summary>
    const float KinematicSleepSpeed = 1e-4f;

    static readonly List<Collider> s_below = [];

    bool m_isKinematic;

    float m_mass = 1;
    Vector3? m_centerOfMass;
    Vector3? m_inertia;
    Quaternion m_inertiaRotation = Quaternion.Identity;

    // While the solver has no body.
    Vector3 m_velocity;
    Vector3 m_angularVelocity;

    Pushes m_pushes;
    bool m_isSleepAsked;

    // The damping values last given to the solver's body, which are valid for one step length.
    (float Step, float Linear, float Angular) m_appliedDamping;

    public Rigidbody() => Place = new BodyPlace(this);

    /// <summary>Moved by script only: it pushes others and nothing pushes it.</summary>
    [Authored]
    public bool IsKinematic
    {
        get => m_isKinematic;
        set
        {
            if (Set(ref m_isKinematic, value) && Live != null) ApplyKind(Live);
        }
    }

    [Authored]
    public bool UsesGravity { get; set; } = true;

    /// <summary>Draws the object between its last two physics poses, for smooth motion at any frame rate.</summary>
    [Authored]
    public bool IsInterpolated { get; set; }

    /// <summary>
    /// Continuous collision detection: sweeps along the path, so that a fast body doesn't tunnel through thin ones.
    /// </summary>
    [Authored]
    public bool IsSwept { get; set; }

    /// <summary>For projectiles: gets a new contact's callback first, while what it hit is still whole.</summary>
    public bool ReceivesContactsFirst { get; set; }

    /// <summary>Off: the body passes through everything, and queries don't find it.</summary>
    [Authored] public bool Collides { get; set { if (Set(ref field, value)) CallColliders(); } } = true;

    /// <summary>Layers that this body passes through, regardless of the global layer matrix.</summary>
    [Authored]
    public LayerMask ExcludedLayers { get; set; }

    /// <summary>The share of speed lost in a second, roughly.</summary>
    [Authored]
    public float LinearDamping { get; set; }

    [Authored]
    public float AngularDamping { get; set; } = 0.05f;

    [Authored]
    public float MaxLinearSpeed { get; set; } = float.PositiveInfinity;

    /// <summary>In radians a second.</summary>
    [Authored]
    public float MaxAngularSpeed { get; set; } = Physics.DefaultMaxAngularSpeed;

    /// <summary>How fast the body is pushed out of what it overlaps.</summary>
    [Authored]
    public float MaxDepenetrationSpeed { get; set; } = Physics.DefaultMaxDepenetrationSpeed;

    /// <summary>Only stored: the solver uses <see cref="Physics.SolverIterations"/> for all bodies.</summary>
    [Authored]
    public int SolverIterations { get; set; } = Physics.SolverIterations;

    /// <summary>As <see cref="SolverIterations"/>, for <see cref="Physics.VelocitySolverIterations"/>.</summary>
    [Authored]
    public int VelocitySolverIterations { get; set; } = Physics.VelocitySolverIterations;

    [Authored]
    public float Mass
    {
        get => m_mass;
        set
        {
            m_mass = MathF.Max(value, LeastMass);
            if (Live != null) ApplyMass(Live);
        }
    }

    /// <summary>In the object's own space. Follows from the colliders until it is set.</summary>
    public Vector3 CenterOfMass
    {
        get => m_centerOfMass ?? Owner.ToLocal(WorldCenterOfMass);
        set
        {
            m_centerOfMass = value;
            if (Live != null) ApplyMass(Live);
        }
    }

    public Vector3 WorldCenterOfMass
    {
        get
        {
            PhysicsWorld.ApplyChanges();
            return Live != null ? Live.Solver.Position : Owner.ToWorld(m_centerOfMass ?? default);
        }
    }

    /// <summary>
    /// The moments of inertia about the axes of <see cref="InertiaRotation"/>. Follows from the colliders until set.
    /// </summary>
    public Vector3 Inertia
    {
        get
        {
            if (m_inertia is { } own) return own;
            PhysicsWorld.ApplyChanges();
            if (Live == null) return Vector3.One;
            JSymmetricMatrix.Inverse(Live.Solver.InverseInertia, out var inertia);
            return new Vector3(inertia.M11, inertia.M22, inertia.M33);
        }
        set
        {
            m_inertia = Vector3.Max(value, new Vector3(1e-6f));
            if (Live != null) ApplyMass(Live);
        }
    }

    /// <summary>How the axes of <see cref="Inertia"/> are turned within the object.</summary>
    public Quaternion InertiaRotation
    {
        get => m_inertiaRotation;
        set
        {
            m_inertiaRotation = value;
            if (Live != null) ApplyMass(Live);
        }
    }

    /// <summary>The body's physics position; the object may be drawn up to a step behind. Setting it teleports.</summary>
    public Vector3 Position
    {
        get
        {
            if (Place.IsObjectMoved) PhysicsWorld.ApplyChanges();
            return Live != null ? Live.Position : Owner.Position;
        }
        set => Owner.Position = value;
    }

    public Quaternion Rotation
    {
        get
        {
            if (Place.IsObjectMoved) PhysicsWorld.ApplyChanges();
            return Live != null ? Live.Rotation : Owner.Rotation;
        }
        set => Owner.Rotation = value;
    }

    /// <summary>Of the centre of mass. A kinematic body has the velocity of its last move.</summary>
    public Vector3 Velocity
    {
        get => Live != null ? Live.Solver.Velocity : m_velocity;
        set
        {
            if (m_isKinematic) return;
            if (Live != null) Live.Solver.Velocity = value;
            else m_velocity = value;
            if (value != default) WakeUp();
        }
    }

    /// <summary>In radians a second.</summary>
    public Vector3 AngularVelocity
    {
        get => Live != null ? Live.Solver.AngularVelocity : m_angularVelocity;
        set
        {
            if (m_isKinematic) return;
            if (Live != null) Live.Solver.AngularVelocity = value;
            else m_angularVelocity = value;
            if (value != default) WakeUp();
        }
    }

    public bool IsSleeping => Live != null && (m_isSleepAsked || !Live.Solver.IsActive);

    /// <summary>The solver's body, while the component is running.</summary>
    internal PhysicsBody? Live { get; private set; }

    internal BodyPlace Place { get; }

    public override void OnEnable()
    {
        Live = new PhysicsBody(Owner, this);
        m_appliedDamping = default;
        ApplyKind(Live);
        ApplyMass(Live);
        Place.Begin();
        CallColliders();
    }

    public override void OnDisable() => Leave();

    /// <summary>Takes a kinematic body to a place during the next step, pushing what it meets on the way.</summary>
    public void MoveTo(Vector3 position, Quaternion rotation)
    {
        if (Live == null || !m_isKinematic)
        {
            Owner.SetPlace(position, rotation);
            return;
        }

        Place.Target = new Place(position, rotation);
        PhysicsWorld.Prepare(this);
    }

    public void MoveTo(Vector3 position) => MoveTo(position, Place.Target?.Rotation ?? Rotation);

    public void TurnTo(Quaternion rotation) => MoveTo(Place.Target?.Position ?? Position, rotation);

    /// <summary>The velocity of the point of the body that is there now.</summary>
    public Vector3 VelocityAt(Vector3 worldPoint) =>
        Velocity + Vector3.Cross(AngularVelocity, worldPoint - WorldCenterOfMass);

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force)
    {
        if (!CanBePushed(force)) return;
        if (mode is ForceMode.Force or ForceMode.Impulse) force /= m_mass;
        if (mode is ForceMode.Force or ForceMode.Acceleration) m_pushes.Linear += force;
        else Velocity += force;
    }

    /// <summary>A push at a point of the world, which also turns the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 worldPoint, ForceMode mode = ForceMode.Force)
    {
        if (!CanBePushed(force)) return;
        AddForce(force, mode);
        // The lever turns the body as a force would, so a push that ignores the mass counts with it here.
        if (mode is ForceMode.Acceleration or ForceMode.VelocityChange) force *= m_mass;
        bool isLasting = mode is ForceMode.Force or ForceMode.Acceleration;
        AddTorque(Vector3.Cross(worldPoint - WorldCenterOfMass, force), isLasting ? ForceMode.Force : ForceMode.Impulse);
    }

    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force)
    {
        if (!CanBePushed(torque)) return;
        if (mode is ForceMode.Force or ForceMode.Impulse)
            torque = JVector.Transform(torque, Live!.Solver.Data.InverseInertiaWorld);
        if (mode is ForceMode.Force or ForceMode.Acceleration) m_pushes.Angular += torque;
        else AngularVelocity += torque;
    }

    /// <summary>
    /// Pushes the body away from a point, less the farther its surface is, down to nothing at the radius. The push comes
    /// from as far below the point as <paramref name="upwards"/> says, which throws things up.
    /// </summary>
    public void AddExplosion(float force, Vector3 center, float radius, float upwards)
    {
        if (Live == null || m_isKinematic) return;
        var nearest = NearestPoint(center);
        float distance = Vector3.Distance(nearest, center);
        if (radius > 0)
        {
            if (distance >= radius) return;
            force *= 1 - distance / radius;
        }

        var away = WorldCenterOfMass - (center - new Vector3(0, upwards, 0));
        if (away.LengthSquared() < 1e-12f) away = Vector3.UnitY;
        AddForceAt(Vector3.Normalize(away) * force, nearest, ForceMode.Impulse);
    }

    /// <summary>Corrects the body's position by far less than its size. Unlike a teleport, it keeps its contacts and its sleep.</summary>
    public void Shift(Vector3 way)
    {
        if (Live != null && !m_isKinematic) Live.Solver.Data.Position += (JVector)way;
    }

    /// <summary>As <see cref="Shift"/>, for the whole pose.</summary>
    public void ShiftTo(Vector3 centerOfMass, Quaternion rotation)
    {
        if (Live == null || m_isKinematic) return;
        ref var data = ref Live.Solver.Data;
        (data.Position, data.Orientation) = (centerOfMass, Quaternion.Normalize(rotation));
    }

    /// <summary>Stops the body until something touches or pushes it.</summary>
    public void Sleep()
    {
        if (Live == null || IsSleeping) return;
        ref var data = ref Live.Solver.Data;
        (data.Velocity, data.AngularVelocity) = (Vector3.Zero, Vector3.Zero);
        m_pushes.Clear();
        m_isSleepAsked = true;
        PhysicsWorld.Prepare(this);
    }

    public void WakeUp()
    {
        if (Live == null) return;
        m_isSleepAsked = false;
        Live.Solver.SetActivationState(true);
        if (!Live.Solver.IsActive) PhysicsWorld.Prepare(this);
    }

    internal override void OnMoved() => Place.OnObjectMoved();

    internal override void MarkDestroyed()
    {
        base.MarkDestroyed();
        Leave();
    }

    internal void ApplyKind(PhysicsBody live)
    {
        live.SetKind(m_isKinematic ? MotionType.Kinematic : MotionType.Dynamic);
        if (m_isKinematic) live.Solver.DeactivationThreshold = (KinematicSleepSpeed, KinematicSleepSpeed);
        else live.Solver.DeactivationThreshold = (PhysicsWorld.SleepSpeed, PhysicsWorld.SleepSpeed);
        m_pushes.Clear();
        Place.Target = null;
        if (m_isKinematic) return;
        (live.Solver.Velocity, live.Solver.AngularVelocity) = (m_velocity, m_angularVelocity);
        (m_velocity, m_angularVelocity) = (default, default);
    }

    /// <summary>Applies pending forces before the step. The solver itself would apply them one step late.</summary>
    internal void BeforeStep(float seconds, float substep)
    {
        var solver = Live!.Solver;
        ref var data = ref solver.Data;
        if (m_isKinematic)
        {
            Place.StartMove(solver, seconds);
            return;
        }

        m_pushes.Apply(ref data, UsesGravity ? Physics.Gravity : default, seconds, substep);
        solver.AffectedByGravity = UsesGravity;
        Limit(ref data);
        ApplyDamping(solver, seconds);
        if (IsSwept) Sweeps.Run(Live, seconds);
    }

    /// <summary>Moves the object to its body's pose. Returns whether the body moved at all.</summary>
    internal bool AfterStep()
    {
        if (Live!.IsLost) Recover();
        if (m_isKinematic && !Place.IsMoving) return false;
        if (!m_isKinematic) Limit(ref Live.Solver.Data);
        Place.FollowBody();
        return true;
    }

    /// <summary>The object is still where it was before the step, and there the body stops.</summary>
    void Recover()
    {
        EngineLog.Warning($"[Physics] '{Owner.Name}' was lost in an overflow and put back.", this);
        Live!.Recover(Owner.Position, Owner.Rotation);
    }

    /// <summary>
    /// The solver puts whole islands to sleep. If all of this island want to rest, they do at once; if not, this body stays awake
    /// with the others.
    /// </summary>
    internal void FallAsleep(float substep)
    {
        if (!m_isSleepAsked || Live == null) return;
        m_isSleepAsked = false;
        var island = Live.Solver.Island;
        foreach (var solver in island.Bodies)
        {
            if (solver.IsActive && solver != Live.Solver && !WantsToSleep(solver)) return;
        }

        PhysicsWorld.Solver.ForceSleepIsland(island);

        // A body woken in the middle of a step needs gravity applied at once, or its contacts would lift it.
        foreach (var solver in island.Bodies)
        {
            if (solver.AffectedByGravity) solver.Data.DeltaVelocity = PhysicsWorld.Solver.Gravity * substep;
        }
    }

    internal void ApplyMass(PhysicsBody live)
    {
        live.Measure(out var center, out var inertia);
        inertia *= m_mass;
        if (m_inertia is { } own)
        {
            var turn = JMatrix.CreateFromQuaternion(m_inertiaRotation);
            inertia = JSymmetricMatrix.Transform(JSymmetricMatrix.CreateScale(own), turn);
        }

        live.SetMass(m_mass, m_centerOfMass is { } set ? set * Owner.LossyScale : center, inertia);
    }

    static bool WantsToSleep(RigidBody solver)
    {
        var body = ((PhysicsBody)solver.Tag!).Component;
        return ReferenceEquals(body, null) || body.m_isSleepAsked || (body.m_isKinematic && !body.Place.IsMoving);
    }

    /// <summary>Takes the body out of the physics; its colliders look for another one.</summary>
    void Leave()
    {
        if (Live == null) return;
        var live = Live;
        Live = null;
        while (live.Colliders.Count > 0)
        {
            var collider = live.Colliders[^1];
            collider.Leave();
            collider.NoteChange();
        }

        live.End();
        (m_velocity, m_angularVelocity) = (default, default);
    }

    void CallColliders()
    {
        if (Live == null) return;
        s_below.Clear();
        Owner.GetAllBelow(s_below);
        foreach (var collider in s_below) collider.NoteChange();
    }

    void ApplyDamping(RigidBody solver, float seconds)
    {
        var damping = (seconds, LinearDamping, AngularDamping);
        if (damping == m_appliedDamping) return;
        m_appliedDamping = damping;
        solver.Damping = (Math.Clamp(LinearDamping * seconds, 0, 1), Math.Clamp(AngularDamping * seconds, 0, 1));
    }

    void Limit(ref RigidBodyData data)
    {
        float speed = data.Velocity.LengthSquared();
        if (speed > MaxLinearSpeed * MaxLinearSpeed) data.Velocity *= MaxLinearSpeed / MathF.Sqrt(speed);
        float turn = data.AngularVelocity.LengthSquared();
        if (turn > MaxAngularSpeed * MaxAngularSpeed) data.AngularVelocity *= MaxAngularSpeed / MathF.Sqrt(turn);
    }

    bool CanBePushed(Vector3 push)
    {
        if (Live == null || m_isKinematic || push == default) return false;
        WakeUp();
        return true;
    }

    Vector3 NearestPoint(Vector3 point)
    {
        var nearest = WorldCenterOfMass;
        float least = float.PositiveInfinity;
        foreach (var collider in Live!.Colliders)
        {
            if (collider.IsTrigger) continue;
            var candidate = collider.ClosestPoint(point);
            float distance = Vector3.DistanceSquared(candidate, point);
            if (distance < least) (nearest, least) = (candidate, distance);
        }

        return nearest;
    }
}

/// <summary>The pushes that act on a body during the coming step, as gains of speed per second.</summary>
struct Pushes
{
    public Vector3 Linear, Angular;
    Vector3 m_last;

    public void Clear() => (Linear, Angular) = (default, default);

    public void Apply(ref RigidBodyData data, Vector3 gravity, float seconds, float substep)
    {
        var lasting = LastingPart();
        data.Velocity += (Linear - lasting) * seconds;
        data.DeltaVelocity = (lasting + gravity) * substep;
        data.DeltaAngularVelocity = Angular * substep;
        m_last = Linear;
        Clear();
    }

    /// <summary>
    /// A force that persists from step to step is spread over the substeps, like gravity, so that the two can cancel. A new force
    /// acts from the step's start, as a moving table's new speed does, so toys pushed along with it stay put.
    /// </summary>
    readonly Vector3 LastingPart()
    {
        float common = Vector3.Dot(Linear, m_last);
        return common > 0 ? Linear * MathF.Min(1, common / Linear.LengthSquared()) : default;
    }
}
