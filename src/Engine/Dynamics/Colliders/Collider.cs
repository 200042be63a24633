using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// A collision shape. It belongs to the nearest body on or above its object; without one it is static scenery. Sizes are in the
/// object's own space and follow its scale.
/// </summary>
public abstract class Collider : Component, IParentChanged
{
    bool m_isTrigger;
    PhysicsBody? m_home;
    ColliderShape[] m_shapes = [];
    Vector3 m_builtScale;
    (Vector3 Position, Quaternion Rotation) m_place;
    bool m_isChanged;
    bool m_needsShapes = true;

    private protected Collider() { }

    /// <summary>A trigger: lets everything through and reports what enters and leaves.</summary>
    [Authored]
    public bool IsTrigger
    {
        get => m_isTrigger;
        set
        {
            if (m_isTrigger != value) Leave();
            if (Set(ref m_isTrigger, value)) NoteChange();
        }
    }

    [Authored] public PhysicsMaterial? Material { get; set { if (Set(ref field, value)) PhysicsMaterial.NoteChange(); } }

    /// <summary>The body that the collider belongs to; null for scenery.</summary>
    public Rigidbody? Body => m_home != null && !m_isChanged ? m_home.Component : FindBody();

    /// <summary>The box around the collider in the world, as the object stands now.</summary>
    public Bounds Bounds
    {
        get
        {
            var (orientation, position) = FindPoseForQuery();
            using var skinOff = ColliderShape.TrueSurfaces();
            var bounds = Bounds.Empty;
            foreach (var shape in m_shapes)
            {
                ShapeHelper.CalculateBoundingBox(shape, orientation, position, out var box);
                bounds = bounds.Union(new Bounds(box.Min, box.Max));
            }

            return bounds;
        }
    }

    /// <summary>The body of the solver that carries the shapes now.</summary>
    internal PhysicsBody? Home => m_home;

    internal ReadOnlySpan<ColliderShape> Shapes => m_shapes;

    /// <summary>Whom this collider touches, for the reports.</summary>
    internal List<ContactPair> Contacts { get; } = [];

    /// <summary>Colliders that this one passes through.</summary>
    internal HashSet<Collider>? Ignored { get; set; }

    /// <summary>The middle of the shapes in the object's own space.</summary>
    private protected virtual Vector3 ShapeCenter => Vector3.Zero;

    /// <summary>How the shapes are turned within the object.</summary>
    private protected virtual Quaternion ShapeTurn => Quaternion.Identity;

    /// <summary>The point of the collider nearest to a point of the world; the point itself if it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 worldPoint)
    {
        var (orientation, position) = FindPoseForQuery();
        using var skinOff = ColliderShape.TrueSurfaces();
        var nearest = worldPoint;
        float least = float.PositiveInfinity;
        foreach (var shape in m_shapes)
        {
            bool isOutside = NarrowPhase.Distance(SupportPrimitives.CreatePoint(), shape, JQuaternion.Identity, orientation,
                worldPoint, position, out JVector _, out var onShape, out _, out float distance);
            if (!isOutside) return worldPoint;
            if (distance >= least) continue;
            (nearest, least) = (onShape, distance);
        }

        return nearest;
    }

    public sealed override void OnEnable() => NoteChange();

    public sealed override void OnDisable() => Leave();

    void IParentChanged.OnParentChanged() => NoteChange();

    internal sealed override void OnMoved()
    {
        if (PhysicsWorld.MovingBody == null || PhysicsWorld.MovingBody != m_home) NoteChange();
    }

    internal sealed override void MarkDestroyed()
    {
        base.MarkDestroyed();
        Leave();
    }

    /// <summary>
    /// The place, the parents or the body may have changed. <see cref="ApplyChange"/> follows before the next step or query.
    /// </summary>
    internal void NoteChange()
    {
        if (m_isChanged || !IsRunning || IsDestroyed) return;
        m_isChanged = true;
        PhysicsWorld.Changed(this);
    }

    /// <summary>Updates body, shapes and their poses from the object hierarchy.</summary>
    internal void ApplyChange()
    {
        m_isChanged = false;
        if (!IsRunning || IsDestroyed) return;
        var scale = Owner.LossyScale;
        _ = Owner.LocalToWorld;
        var home = FindHome();
        if (home is { IsScenery: true }) home.SetPlace(Owner.Position, Owner.Rotation);
        bool isResized = m_needsShapes || Vector3.DistanceSquared(scale, m_builtScale) > 1e-8f * scale.LengthSquared();
        if (home == m_home && !isResized) FollowObject();
        else
        {
            if (home == m_home) home?.Remove(this);
            else Leave();
            if (isResized) Build(scale);
            if (home != null) Enter(home);
        }
    }

    /// <summary>Puts the shapes where the object has them within the body.</summary>
    internal void PlaceShapes()
    {
        JVector offset = m_place.Position - m_home!.Center;
        foreach (var shape in m_shapes) shape.Place(offset, m_place.Rotation);
    }

    /// <summary>Removes the collider from the physics. No contact-end callbacks are raised.</summary>
    internal void Leave()
    {
        if (m_home == null) return;
        ContactPairs.Forget(this);
        if (m_isTrigger) Triggers.Remove(this);
        m_home.Remove(this);
        if (m_home.IsScenery) PhysicsWorld.Solver.Remove(m_home.Solver);
        m_home = null;
    }

    /// <summary>Something about the shapes themselves has changed.</summary>
    private protected void Rebuild()
    {
        m_needsShapes = true;
        NoteChange();
    }

    private protected abstract ColliderShape[] CreateShapes(Vector3 scale);

    void Enter(PhysicsBody home)
    {
        bool isNew = m_home == null;
        m_home = home;
        m_place = FindPlace(home.Node);
        PlaceShapes();
        home.Add(this);
        if (isNew && m_isTrigger) Triggers.Add(this);
    }

    void FollowObject()
    {
        if (m_home == null) return;
        var place = FindPlace(m_home.Node);
        if (place == m_place) return;
        m_place = place;
        PlaceShapes();
        m_home.ShapesMoved();
    }

    /// <summary>Null while the body isn't in the physics yet, or has collisions off.</summary>
    PhysicsBody? FindHome()
    {
        var body = FindBody();
        if (body != null) return body.Collides ? body.Live : null;
        return m_home is { IsScenery: true } ? m_home : new PhysicsBody(Owner, null);
    }

    Rigidbody? FindBody()
    {
        for (var o = Owner; !ReferenceEquals(o, null); o = o.Parent)
        {
            var body = o.Get<Rigidbody>();
            if (body != null && body.Enabled) return body;
        }

        return null;
    }

    /// <summary>The shapes' pose in the space of an ancestor. It is constant while both move as one.</summary>
    (Vector3 Position, Quaternion Rotation) FindPlace(SceneObject frame)
    {
        var (position, rotation) = (ShapeCenter, ShapeTurn);
        for (var o = Owner; !ReferenceEquals(o, frame); o = o.Parent!)
        {
            position = o.LocalPosition + Vector3.Transform(position * o.LocalScale, o.LocalRotation);
            rotation = o.LocalRotation * rotation;
        }

        return (position * frame.LossyScale, rotation);
    }

    /// <summary>The shapes' current pose for queries; a disabled collider uses its object's transform.</summary>
    (JQuaternion Rotation, JVector Position) FindPoseForQuery()
    {
        PhysicsWorld.ApplyChanges();
        if (m_home != null) return (m_home.Solver.Orientation, m_home.Solver.Position);
        Build(Owner.LossyScale);
        var (position, rotation) = FindPlace(Owner);
        foreach (var shape in m_shapes) shape.Place(position, rotation);
        return (Owner.Rotation, Owner.Position);
    }

    void Build(Vector3 scale)
    {
        m_shapes = CreateShapes(scale);
        m_builtScale = scale;
        m_needsShapes = false;
    }
}
