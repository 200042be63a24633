using System.Numerics;
using Engine.Objects;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// A body of the solver and what it stands for: a <see cref="Rigidbody"/> with all its colliders, or a single piece of scenery.
/// The solver's position is the centre of mass; this class works with the object's own position.
/// </summary>
sealed class PhysicsBody
{
    JVector m_center;
    int m_wakingStep;

    // How far the body was shifted since the last look.
    JVector m_shift;

    public PhysicsBody(SceneObject node, Rigidbody? component)
    {
        Node = node;
        Component = component;
        Solver = PhysicsWorld.Solver.CreateRigidBody();
        Solver.Tag = this;
        Solver.BeginCollide += BeginContact;
        Solver.EndCollide += EndContact;
        if (IsScenery) Solver.MotionType = MotionType.Static;
        SetPlace(node.Position, node.Rotation);
    }

    public RigidBody Solver { get; }

    public SceneObject Node { get; }

    public Rigidbody? Component { get; }

    public List<Collider> Colliders { get; } = [];

    /// <summary>Joints that hold this body.</summary>
    public List<Joint> Joints { get; } = [];

    /// <summary>
    /// Disturbed while asleep: the solver wakes it in the middle of the step, and its contacts must be found before.
    /// </summary>
    public bool IsWaking => m_wakingStep == PhysicsWorld.StepNumber;

    public bool IsAlive => Solver.IsValid;

    public bool IsScenery => ReferenceEquals(Component, null);

    /// <summary>The centre of mass in the turned axes of the object.</summary>
    public Vector3 Center => m_center;

    public Vector3 Position => Solver.Data.Position - JVector.Transform(m_center, Solver.Data.Orientation);

    public Quaternion Rotation => Solver.Data.Orientation;

    /// <summary>A number of the solver overflowed. That spreads to all that touch the body, within one step.</summary>
    public bool IsLost
    {
        get
        {
            ref var data = ref Solver.Data;
            float sum = data.Position.LengthSquared() + data.Velocity.LengthSquared() + data.AngularVelocity.LengthSquared();
            return !float.IsFinite(sum + data.Orientation.LengthSquared());
        }
    }

    /// <summary>Puts the object there at once. The velocity stays.</summary>
    public void SetPlace(Vector3 position, Quaternion rotation)
    {
        ref var data = ref Solver.Data;
        // Transforming to the parent's space and back leaves rounding errors, which must not count as a rotation.
        bool isTurned = (rotation - data.Orientation).LengthSquared() > 1e-12f;
        JQuaternion orientation = isTurned ? rotation : data.Orientation;
        var center = (JVector)position + JVector.Transform(m_center, orientation);
        if (isTurned)
        {
            data.Position = center;
            Solver.Orientation = orientation;
        }
        else if (data.Position != center)
        {
            if (m_shift == JVector.Zero) PhysicsWorld.Shifted(this);
            m_shift += center - data.Position;
            data.Position = center;
            foreach (var shape in Solver.Shapes) PhysicsWorld.Solver.DynamicTree.Update(shape);
        }
    }

    /// <summary>Stops a lost body at a place, and its joints forget the impulses that would take it away again.</summary>
    public void Recover(Vector3 position, Quaternion rotation)
    {
        Solver.Orientation = rotation;
        Solver.Position = (JVector)position + JVector.Transform(m_center, rotation);
        (Solver.Data.Velocity, Solver.Data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        foreach (var constraint in Solver.Constraints) constraint.ResetWarmStart();
    }

    /// <summary>
    /// After all bodies were shifted: a stack that slides as a whole, with its table and stage, keeps its contacts and sleeps
    /// on. Where a neighbour was left behind, both wake up.
    /// </summary>
    public void SettleShift()
    {
        foreach (var arbiter in Solver.Contacts)
        {
            var other = arbiter.Body1 == Solver ? arbiter.Body2 : arbiter.Body1;
            if (!IsLeftBehind(other)) continue;
            arbiter.Handle.Data.UsageMask = 0;
            Solver.SetActivationState(true);
            other.SetActivationState(true);
        }

        foreach (var joint in Joints)
        {
            if (IsLeftBehind(joint.OtherThan(this).Solver)) Solver.SetActivationState(true);
        }
    }

    public void BeginToWake()
    {
        m_wakingStep = PhysicsWorld.StepNumber;
        foreach (var shape in Solver.Shapes) PhysicsWorld.Solver.DynamicTree.Update(shape);
    }

    public void ForgetShift() => m_shift = JVector.Zero;

    public void SetKind(MotionType kind)
    {
        if (Solver.MotionType == kind) return;
        if (kind != MotionType.Dynamic)
        {
            // The solver silently drops contacts and joints between two immovable bodies.
            foreach (var arbiter in Solver.Contacts)
            {
                var other = arbiter.Body1 == Solver ? arbiter.Body2 : arbiter.Body1;
                if (other.MotionType != MotionType.Dynamic) ContactPairs.End(arbiter);
            }
        }

        Solver.MotionType = kind;
        foreach (var joint in Joints) joint.NoteChange();
    }

    public void Add(Collider collider)
    {
        Colliders.Add(collider);
        foreach (var shape in collider.Shapes) PhysicsWorld.Add(shape, Solver);
        if (!IsScenery) PhysicsWorld.NoteWeightChange(this);
    }

    public void Remove(Collider collider)
    {
        Colliders.Remove(collider);
        foreach (var arbiter in Solver.Contacts)
        {
            if (ContactPairs.Concerns(arbiter, collider)) ContactPairs.End(arbiter);
        }

        foreach (var shape in collider.Shapes) PhysicsWorld.Remove(shape, Solver);
        if (!IsScenery) PhysicsWorld.NoteWeightChange(this);
    }

    /// <summary>Shapes stand elsewhere within the body than before.</summary>
    public void ShapesMoved()
    {
        // Writing the same place again brings the search tree up to date and lets contacts be found anew.
        Solver.Position = Solver.Data.Position;
        if (!IsScenery) PhysicsWorld.NoteWeightChange(this);
    }

    /// <summary>The centre of mass and the inertia of a mass of 1 spread evenly over all solid colliders.</summary>
    public void Measure(out Vector3 center, out JSymmetricMatrix inertia)
    {
        float volume = 0;
        var sum = JVector.Zero;
        inertia = JSymmetricMatrix.Zero;
        foreach (var collider in Colliders)
        {
            if (collider.IsTrigger) continue;
            foreach (var shape in collider.Shapes)
            {
                shape.Measure(out float part, out var middle, out var own);
                middle += m_center;
                volume += part;
                sum += middle * part;
                inertia += own + AtDistance(middle, part);
            }
        }

        if (volume < 1e-9f)
        {
            center = Vector3.Zero;
            inertia = JSymmetricMatrix.Identity * 0.1f;
            return;
        }

        sum *= 1 / volume;
        center = sum;
        inertia = (inertia - AtDistance(sum, volume)) * (1 / volume);
    }

    /// <summary>Sets a new mass, centre of mass and inertia. The object stays where it is.</summary>
    public void SetMass(float mass, Vector3 center, in JSymmetricMatrix inertia)
    {
        Solver.SetMassInertia(inertia, mass);
        if (m_center == (JVector)center) return;
        var (position, rotation) = (Position, Rotation);
        m_center = center;
        foreach (var collider in Colliders) collider.PlaceShapes();
        foreach (var joint in Joints) joint.NoteChange();
        SetPlace(position, rotation);
    }

    /// <summary>Takes the body out of the solver.</summary>
    public void End()
    {
        while (Joints.Count > 0) Joints[^1].ReleaseBodies();
        PhysicsWorld.Solver.Remove(Solver);
    }

    bool IsLeftBehind(RigidBody other) => (((PhysicsBody)other.Tag!).m_shift - m_shift).LengthSquared() > 1e-8f;

    static JSymmetricMatrix AtDistance(in JVector offset, float mass) =>
        (JSymmetricMatrix.Identity * offset.LengthSquared() - JSymmetricMatrix.Outer(offset)) * mass;

    void BeginContact(Arbiter arbiter)
    {
        if (arbiter.Body1 == Solver) ContactPairs.Begin(arbiter);
    }

    void EndContact(Arbiter arbiter)
    {
        if (arbiter.Body1 == Solver) ContactPairs.End(arbiter);
    }
}
