using System.Numerics;
using Engine.Objects;
using Jitter2.Dynamics;

namespace Engine.Dynamics;

/// <summary>
/// Holds a point of its object's body at a point of another one, about which both turn freely. It takes effect with the next
/// physics step; connected bodies don't collide with each other.
/// </summary>
public sealed class Joint : Component
{
    static readonly List<Joint> s_changed = [];

    PhysicsBody? m_own;
    PhysicsBody? m_other;
    JointConstraint? m_constraint;
    Rigidbody? m_connectedBody;
    bool m_isChanged;

    // How the body was turned, seen from the other one, when the joint began to hold.
    Quaternion? m_pose;

    /// <summary>Without one the joint holds nothing.</summary>
    [Authored]
    public Rigidbody? ConnectedBody
    {
        get => m_connectedBody;
        set
        {
            if (!Set(ref m_connectedBody, value)) return;
            m_pose = null;
            ReleaseBodies();
        }
    }

    /// <summary>Where the joint holds this body, in the object's own space.</summary>
    [Authored] public Vector3 Anchor { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Where it holds the other body, in that object's space.</summary>
    [Authored] public Vector3 ConnectedAnchor { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Force per unit that the anchors part; 0 doesn't let them.</summary>
    [Authored] public float LinearSpring { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public float LinearDamper { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Torque per radian that turns the bodies back to the pose in which the joint began to hold.</summary>
    [Authored] public float DriveSpring { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public float DriveDamper { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>However hard the pull, the anchors part no further than this; 0 for no limit.</summary>
    [Authored] public float MaxStretch { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>How many times lighter the body counts in the joint. Chains hold heavy loads if these count like links.</summary>
    [Authored] public float MassScale { get; set { if (Set(ref field, value)) NoteChange(); } } = 1;

    [Authored]
    public float ConnectedMassScale { get; set { if (Set(ref field, value)) NoteChange(); } } = 1;

    /// <summary>The body on the joint's own object.</summary>
    public Rigidbody? Body => Owner.Get<Rigidbody>();

    public override void OnEnable() => NoteChange();

    public override void OnDisable() => ReleaseBodies();

    /// <summary>Before a step: joints begin to hold and take over new settings.</summary>
    internal static void ApplyChanges()
    {
        int waiting = 0;
        for (int i = 0; i < s_changed.Count; i++)
        {
            var joint = s_changed[i];
            if (joint.IsRunning && !joint.IsDestroyed && joint.MustWait()) s_changed[waiting++] = joint;
            else joint.ApplyChange();
        }

        s_changed.RemoveRange(waiting, s_changed.Count - waiting);
    }

    internal static void ClearChanges() => s_changed.Clear();

    internal override void MarkDestroyed()
    {
        base.MarkDestroyed();
        ReleaseBodies();
    }

    /// <summary>Something about the joint or its bodies changed.</summary>
    internal void NoteChange()
    {
        if (m_isChanged || !IsRunning || IsDestroyed) return;
        m_isChanged = true;
        s_changed.Add(this);
    }

    /// <summary>The joint disables collisions between these two.</summary>
    internal bool Parts(PhysicsBody a, PhysicsBody b) => (m_own == a && m_other == b) || (m_own == b && m_other == a);

    internal PhysicsBody OtherThan(PhysicsBody body) => (m_own == body ? m_other : m_own)!;

    /// <summary>Releases both bodies. The joint holds again, in its old pose, once both are there again.</summary>
    internal void ReleaseBodies()
    {
        EndConstraint();
        m_own?.Joints.Remove(this);
        m_other?.Joints.Remove(this);
        (m_own, m_other) = (null, null);
        NoteChange();
    }

    /// <summary>One of the two bodies isn't in the physics yet.</summary>
    bool MustWait()
    {
        var body = Body;
        return body == null || body.Live == null || (m_connectedBody != null && m_connectedBody.Live == null);
    }

    void ApplyChange()
    {
        m_isChanged = false;
        if (!IsRunning || IsDestroyed || m_connectedBody == null) return;
        if (m_own == null || m_other == null) (m_own, m_other) = Hold(Body!.Live!, m_connectedBody.Live!);
        m_pose ??= Quaternion.Conjugate(m_other.Rotation) * m_own.Rotation;
        if (!IsDynamic(m_own) && !IsDynamic(m_other))
        {
            // The solver allows no joint between two immovable bodies.
            EndConstraint();
            return;
        }

        if (m_constraint is not { IsValid: true })
        {
            EndConstraint();
            m_constraint = PhysicsWorld.Solver.CreateConstraint<JointConstraint>(m_other.Solver, m_own.Solver);
        }

        m_constraint.Rules = new JointRules
        {
            Anchor1 = ConnectedAnchor * m_other.Node.LossyScale - m_other.Center,
            Anchor2 = Anchor * m_own.Node.LossyScale - m_own.Center,
            Pose = m_pose.Value,
            Stretch = new JointRules.Spring(LinearSpring, LinearDamper),
            MaxStretch = MaxStretch,
            Drive = new JointRules.Spring(DriveSpring, DriveDamper),
            MassScale1 = ConnectedMassScale,
            MassScale2 = MassScale,
        };
        m_own.Solver.SetActivationState(true);
    }

    (PhysicsBody Own, PhysicsBody Other) Hold(PhysicsBody own, PhysicsBody other)
    {
        own.Joints.Add(this);
        other.Joints.Add(this);
        PhysicsWorld.EndContacts(own, other);
        return (own, other);
    }

    void EndConstraint()
    {
        m_constraint?.End();
        m_constraint = null;
    }

    static bool IsDynamic(PhysicsBody body) => body.Solver.MotionType == MotionType.Dynamic;
}
