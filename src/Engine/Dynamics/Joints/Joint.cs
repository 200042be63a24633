using System.Numerics;
using Engine.Objects;
using Jitter2.Dynamics;

namespace Engine.Dynamics;

/// <summary>
/// Connects the body of its object to another body, or to a fixed point in the world. It takes effect with the next physics step;
/// connected bodies don't collide with each other.
/// </summary>
public abstract class Joint : Component
{
    static readonly List<Joint> s_changed = [];

    PhysicsBody? m_own;
    PhysicsBody? m_other;
    JointConstraint? m_constraint;
    Rigidbody? m_connectedBody;
    bool m_isChanged;

    // How the two stood when the joint began to hold, seen from the other body or from the world.
    bool m_hasPose;
    Vector3 m_poseAnchor;
    Quaternion m_poseRotation;

    private protected Joint() { }

    /// <summary>Null ties the body to the world.</summary>
    [Authored]
    public Rigidbody? ConnectedBody
    {
        get => m_connectedBody;
        set
        {
            if (!Set(ref m_connectedBody, value)) return;
            m_hasPose = false;
            ReleaseBodies();
        }
    }

    /// <summary>Where the joint holds this body, in the object's own space.</summary>
    [Authored] public Vector3 Anchor { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>
    /// Where it holds the other body, in that object's space, or in the world's without a body. Without a value it is
    /// the point where <see cref="Anchor"/> lies when the joint begins to hold.
    /// </summary>
    [Authored]
    public Vector3? ConnectedAnchor { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Lets the two connected bodies collide with each other.</summary>
    [Authored]
    public bool BodiesCollide { get; set; }

    /// <summary>The body on the joint's own object.</summary>
    public Rigidbody? Body => Owner.Get<Rigidbody>();

    private protected JointConstraint? Constraint => m_constraint;

    public sealed override void OnEnable() => NoteChange();

    public sealed override void OnDisable() => ReleaseBodies();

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

    internal sealed override void MarkDestroyed()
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
    internal bool Parts(PhysicsBody a, PhysicsBody b) =>
        !BodiesCollide && ((m_own == a && m_other == b) || (m_own == b && m_other == a));

    internal PhysicsBody? OtherThan(PhysicsBody body) => m_own == body ? m_other : m_own;

    /// <summary>Releases both bodies. The joint holds again, in its old pose, once both are there again.</summary>
    internal void ReleaseBodies()
    {
        EndConstraint();
        m_own?.Joints.Remove(this);
        m_other?.Joints.Remove(this);
        (m_own, m_other) = (null, null);
        NoteChange();
    }

    /// <summary>How the joint's axes are turned within the object.</summary>
    private protected virtual Quaternion AxesTurn => Quaternion.Identity;

    /// <summary>What the joint allows; anchors and axes are set.</summary>
    private protected abstract void SetUp(ref JointRules rules);

    /// <summary>One of the two bodies isn't in the physics yet.</summary>
    bool MustWait()
    {
        var body = Body;
        return body == null || body.Live == null || (m_connectedBody != null && m_connectedBody.Live == null);
    }

    void ApplyChange()
    {
        m_isChanged = false;
        bool isOrphaned = !ReferenceEquals(m_connectedBody, null) && m_connectedBody.IsDestroyed;
        if (!IsRunning || IsDestroyed || isOrphaned) return;
        if (m_own == null) Hold();
        if (!m_hasPose) FindPose();
        if (!IsDynamic(m_own!) && (m_other == null || !IsDynamic(m_other)))
        {
            // The solver allows no joint between two immovable bodies.
            EndConstraint();
            return;
        }

        var constraint = m_constraint is { IsValid: true } ? m_constraint : BeginConstraint();
        ref var rules = ref constraint.Rules;
        rules = JointRules.Free;
        PlaceAnchors(ref rules);
        SetUp(ref rules);
        m_own!.Solver.SetActivationState(true);
    }

    void Hold()
    {
        m_own = Body!.Live!;
        m_own.Joints.Add(this);
        m_other = m_connectedBody != null ? m_connectedBody.Live : null;
        if (m_other == null) return;
        m_other.Joints.Add(this);
        if (!BodiesCollide) PhysicsWorld.EndContacts(m_own, m_other);
    }

    void FindPose()
    {
        var own = m_own!;
        var anchor = own.Position + Vector3.Transform(Anchor * own.Node.LossyScale, own.Rotation);
        var (position, rotation) = m_other == null ? (default, Quaternion.Identity) : (m_other.Position, m_other.Rotation);
        var back = Quaternion.Conjugate(rotation);
        m_poseAnchor = Vector3.Transform(anchor - position, back);
        m_poseRotation = back * own.Rotation;
        m_hasPose = true;
    }

    void PlaceAnchors(ref JointRules rules)
    {
        rules.Anchor2 = Anchor * m_own!.Node.LossyScale - m_own.Center;
        rules.Axes2 = AxesTurn;
        rules.Axes1 = m_poseRotation * AxesTurn;
        if (m_other == null) rules.Anchor1 = ConnectedAnchor ?? m_poseAnchor;
        else rules.Anchor1 = (ConnectedAnchor is { } set ? set * m_other.Node.LossyScale : m_poseAnchor) - m_other.Center;
    }

    JointConstraint BeginConstraint()
    {
        EndConstraint();
        var solver = PhysicsWorld.Solver;
        var other = m_other == null ? solver.NullBody : m_other.Solver;
        return m_constraint = solver.CreateConstraint<JointConstraint>(other, m_own!.Solver);
    }

    void EndConstraint()
    {
        m_constraint?.End();
        m_constraint = null;
    }

    static bool IsDynamic(PhysicsBody body) => body.Solver.MotionType == MotionType.Dynamic;
}
