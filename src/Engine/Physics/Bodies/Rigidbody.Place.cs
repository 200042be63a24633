using System.Numerics;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Physics;

/// <summary>
/// Keeps the object's transform and the solver's body in sync. The physics pose is stored in the parent's space, so that moving
/// an ancestor moves it too, even while the object is drawn up to a step behind.
/// </summary>
public sealed partial class Rigidbody
{
    Place m_place;
    Place m_previousPlace;
    Place m_shownPlace;
    bool m_isMoved;

    Vector3 m_targetPosition;
    Quaternion m_targetRotation;
    bool m_hasTarget;
    bool m_isMoving;

    /// <summary>The body's physics position; the object may be drawn up to a step behind. Setting it teleports.</summary>
    public Vector3 Position
    {
        get
        {
            if (m_isMoved) PhysicsWorld.ApplyChanges();
            return Live != null ? Live.Position : Owner.Position;
        }
        set => Owner.Position = value;
    }

    public Quaternion Rotation
    {
        get
        {
            if (m_isMoved) PhysicsWorld.ApplyChanges();
            return Live != null ? Live.Rotation : Owner.Rotation;
        }
        set => Owner.Rotation = value;
    }

    /// <summary>Takes a kinematic body to a place during the next step, pushing what it meets on the way.</summary>
    public void MoveTo(Vector3 position, Quaternion rotation)
    {
        if (Live == null || !m_isKinematic)
        {
            Owner.SetPlace(position, rotation);
            return;
        }

        (m_targetPosition, m_targetRotation) = (position, rotation);
        m_hasTarget = true;
        PhysicsWorld.Prepare(this);
    }

    public void MoveTo(Vector3 position) => MoveTo(position, m_hasTarget ? m_targetRotation : Rotation);

    public void TurnTo(Quaternion rotation) => MoveTo(m_hasTarget ? m_targetPosition : Position, rotation);

    internal override void OnMoved()
    {
        var mover = PhysicsWorld.MovingBody;
        if (m_isMoved || Live == null || mover == Live) return;
        if (mover != null && (!m_isKinematic || PhysicsWorld.IsShowing))
        {
            // The body above moves by itself, or is only drawn elsewhere; the physics has this one where it was.
            PhysicsWorld.Displaced(this);
            return;
        }

        m_isMoved = true;
        PhysicsWorld.Moved(this);
    }

    /// <summary>The object or one of its parents was moved: the body follows.</summary>
    internal void SyncFromTransform()
    {
        m_isMoved = false;
        if (Live == null) return;
        var local = new Place(Owner.LocalPosition, Owner.LocalRotation);
        if (local != m_shownPlace) Live.Solver.SetActivationState(true);
        if (local.Position != m_shownPlace.Position) m_place.Position = m_previousPlace.Position = local.Position;
        if (local.Rotation != m_shownPlace.Rotation) m_place.Rotation = m_previousPlace.Rotation = local.Rotation;
        m_shownPlace = local;
        var parent = Owner.Parent;
        if (ReferenceEquals(parent, null)) Live.SetPlace(m_place.Position, m_place.Rotation);
        else Live.SetPlace(parent.ToWorld(m_place.Position), parent.Rotation * m_place.Rotation);
        RearmMoveNotification();
    }

    /// <summary>Moves the object to its body's pose. Returns whether the body moved at all.</summary>
    internal bool AfterStep()
    {
        if (m_isKinematic && !m_isMoving) return false;
        if (!m_isKinematic) Limit(ref Live!.Solver.Data);
        m_isMoving = false;
        m_previousPlace = m_place;
        m_place = PhysicsWorld.ToParent(Owner.Parent, Live!.Position, Live.Rotation);
        Show(m_place);
        return true;
    }

    /// <summary>The object was displaced by a body above it. A kinematic one is drawn along with that body.</summary>
    internal void PutBack()
    {
        if (Live == null) return;
        if (m_isKinematic)
        {
            RearmMoveNotification();
            return;
        }

        m_place = m_previousPlace = PhysicsWorld.ToParent(Owner.Parent, Live.Position, Live.Rotation);
        Show(m_place);
    }

    internal void ShowBetweenSteps(float blend)
    {
        if (Live == null || m_isMoved) return;
        Show(new Place(
            Vector3.Lerp(m_previousPlace.Position, m_place.Position, blend),
            Quaternion.Slerp(m_previousPlace.Rotation, m_place.Rotation, blend)));
    }

    /// <summary>Callbacks of a physics step see the object where the physics has it.</summary>
    internal void EndShowBetweenSteps()
    {
        if (Live == null || m_isMoved) return;
        m_previousPlace = m_place;
        Show(m_place);
    }

    void BeginPlace() => m_place = m_previousPlace = m_shownPlace = new Place(Owner.LocalPosition, Owner.LocalRotation);

    void StartMove(RigidBody solver, float seconds)
    {
        ref var data = ref solver.Data;
        (data.Velocity, data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        m_isMoving = m_hasTarget;
        m_hasTarget = false;
        if (!m_isMoving) return;
        JQuaternion rotation = m_targetRotation;
        var center = (JVector)m_targetPosition + JVector.Transform(Live!.Center, rotation);
        solver.Velocity = (center - data.Position) * (1 / seconds);
        solver.AngularVelocity = (rotation * data.Orientation.Conjugate()).ToVector() * (1 / seconds);
    }

    void Show(in Place place)
    {
        if (place == m_shownPlace) return;
        m_shownPlace = place;
        PhysicsWorld.MovingBody = Live;
        Owner.LocalPosition = place.Position;
        Owner.LocalRotation = place.Rotation;
        RearmMoveNotification();
        PhysicsWorld.MovingBody = null;
    }

    /// <summary>Reads the transform, since an object reports its next move only after that.</summary>
    void RearmMoveNotification()
    {
        _ = Owner.LocalToWorld;
        foreach (var collider in Live!.Colliders) _ = collider.Owner.LocalToWorld;
    }
}
