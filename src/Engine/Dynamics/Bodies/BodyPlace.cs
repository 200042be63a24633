using System.Numerics;
using Engine.Objects;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// Keeps a body's object and the solver in sync. The physics pose is stored in the parent's space, so that moving an ancestor
/// moves it too, even while the object is drawn up to a step behind.
/// </summary>
sealed class BodyPlace(Rigidbody body)
{
    Place m_place;
    Place m_previousPlace;
    Place m_shownPlace;

    /// <summary>Where a kinematic body is to be after the next step.</summary>
    public Place? Target { get; set; }

    /// <summary>The object was moved, and the solver's body has yet to follow.</summary>
    public bool IsObjectMoved { get; private set; }

    /// <summary>A kinematic body is on the way to its target.</summary>
    public bool IsMoving { get; private set; }

    SceneObject Owner => body.Owner;

    public void Begin() => m_place = m_previousPlace = m_shownPlace = new Place(Owner.LocalPosition, Owner.LocalRotation);

    /// <summary>Gives a kinematic body the velocity that takes it to its target in the coming step.</summary>
    public void StartMove(RigidBody solver, float seconds)
    {
        ref var data = ref solver.Data;
        (data.Velocity, data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        IsMoving = Target != null;
        if (Target is not var (position, turned)) return;
        Target = null;
        JQuaternion rotation = turned;
        var center = (JVector)position + JVector.Transform(body.Live!.Center, rotation);
        solver.Velocity = (center - data.Position) * (1 / seconds);
        solver.AngularVelocity = (rotation * data.Orientation.Conjugate()).ToVector() * (1 / seconds);
    }

    public void OnObjectMoved()
    {
        var mover = PhysicsWorld.MovingBody;
        if (IsObjectMoved || body.Live == null || mover == body.Live) return;
        if (mover != null && (!body.IsKinematic || PhysicsWorld.IsShowing))
        {
            // The body above moves by itself, or is only drawn elsewhere; the physics has this one where it was.
            PhysicsWorld.Displaced(body);
            return;
        }

        IsObjectMoved = true;
        PhysicsWorld.Moved(body);
    }

    /// <summary>The object or one of its parents was moved: the body follows.</summary>
    public void FollowObject()
    {
        IsObjectMoved = false;
        if (body.Live is not { } live) return;
        var local = new Place(Owner.LocalPosition, Owner.LocalRotation);
        if (local != m_shownPlace) live.Solver.SetActivationState(true);
        if (local.Position != m_shownPlace.Position) m_place.Position = m_previousPlace.Position = local.Position;
        if (local.Rotation != m_shownPlace.Rotation) m_place.Rotation = m_previousPlace.Rotation = local.Rotation;
        m_shownPlace = local;
        var parent = Owner.Parent;
        if (ReferenceEquals(parent, null)) live.SetPlace(m_place.Position, m_place.Rotation);
        else live.SetPlace(parent.ToWorld(m_place.Position), parent.Rotation * m_place.Rotation);
        RearmMoveNotification();
    }

    /// <summary>After a step: moves the object to its body's pose.</summary>
    public void FollowBody()
    {
        IsMoving = false;
        m_previousPlace = m_place;
        m_place = PhysicsWorld.ToParent(Owner.Parent, body.Live!.Position, body.Live.Rotation);
        Show(m_place);
    }

    /// <summary>The object was displaced by a body above it. A kinematic one is drawn along with that body.</summary>
    public void PutBack()
    {
        if (body.Live is not { } live) return;
        if (body.IsKinematic)
        {
            RearmMoveNotification();
            return;
        }

        m_place = m_previousPlace = PhysicsWorld.ToParent(Owner.Parent, live.Position, live.Rotation);
        Show(m_place);
    }

    public void ShowBetweenSteps(float blend)
    {
        if (body.Live == null || IsObjectMoved) return;
        Show(new Place(
            Vector3.Lerp(m_previousPlace.Position, m_place.Position, blend),
            Quaternion.Slerp(m_previousPlace.Rotation, m_place.Rotation, blend)));
    }

    /// <summary>Callbacks of a physics step see the object where the physics has it.</summary>
    public void EndShowBetweenSteps()
    {
        if (body.Live == null || IsObjectMoved) return;
        m_previousPlace = m_place;
        Show(m_place);
    }

    void Show(in Place place)
    {
        if (place == m_shownPlace) return;
        m_shownPlace = place;
        PhysicsWorld.MovingBody = body.Live;
        Owner.LocalPosition = place.Position;
        Owner.LocalRotation = place.Rotation;
        RearmMoveNotification();
        PhysicsWorld.MovingBody = null;
    }

    /// <summary>Reads the transform, since an object reports its next move only after that.</summary>
    void RearmMoveNotification()
    {
        _ = Owner.LocalToWorld;
        foreach (var collider in body.Live!.Colliders) _ = collider.Owner.LocalToWorld;
    }
}
