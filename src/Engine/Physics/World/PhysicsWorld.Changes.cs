using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>
/// Changes to objects are queued and applied together before each step and query, so that intermediate positions have no effect.
/// </summary>
static partial class PhysicsWorld
{
    static readonly List<Rigidbody> s_movedBodies = [];
    static readonly List<Rigidbody> s_displacedBodies = [];
    static readonly List<Collider> s_changedColliders = [];
    static readonly List<PhysicsBody> s_reweighedBodies = [];
    static readonly List<PhysicsBody> s_shiftedBodies = [];

    static SceneObject? s_parent;
    static Matrix4x4 s_worldToParent;
    static Quaternion s_turnToParent;

    /// <summary>The body whose object the physics itself is moving, so that this doesn't count as an outside change.</summary>
    public static PhysicsBody? MovingBody { get; set; }

    public static void Moved(Rigidbody body) => s_movedBodies.Add(body);

    public static void Displaced(Rigidbody body) => s_displacedBodies.Add(body);

    public static void Changed(Collider collider) => s_changedColliders.Add(collider);

    public static void Shifted(PhysicsBody body) => s_shiftedBodies.Add(body);

    public static void NoteWeightChange(PhysicsBody body)
    {
        if (!s_reweighedBodies.Contains(body)) s_reweighedBodies.Add(body);
    }

    public static void ApplyChanges()
    {
        if (s_movedBodies.Count + s_changedColliders.Count + s_reweighedBodies.Count + s_shiftedBodies.Count == 0) return;
        for (int i = 0; i < s_movedBodies.Count; i++) s_movedBodies[i].SyncFromTransform();
        for (int i = 0; i < s_changedColliders.Count; i++) s_changedColliders[i].ApplyChange();
        foreach (var body in s_reweighedBodies)
        {
            if (body.IsAlive && !body.IsScenery) body.Component!.ApplyMass(body);
        }

        SettleShifts();

        Counters.Count(Counters.Work.SyncedBody, s_movedBodies.Count);
        Counters.Count(Counters.Work.SyncedCollider, s_changedColliders.Count);
        s_movedBodies.Clear();
        s_changedColliders.Clear();
        s_reweighedBodies.Clear();
    }

    /// <summary>Converts a world pose to a parent's space. Many bodies share a parent, so the last one is cached.</summary>
    public static Place ToParent(SceneObject? parent, Vector3 position, Quaternion rotation)
    {
        if (ReferenceEquals(parent, null)) return new Place(position, rotation);
        if (!ReferenceEquals(parent, s_parent))
        {
            s_parent = parent;
            s_worldToParent = parent.WorldToLocal;
            s_turnToParent = Quaternion.Conjugate(parent.Rotation);
        }

        return new Place(Vector3.Transform(position, s_worldToParent), Quaternion.Normalize(s_turnToParent * rotation));
    }

    static void SettleShifts()
    {
        foreach (var body in s_shiftedBodies)
        {
            if (body.IsAlive) body.SettleShift();
        }

        foreach (var body in s_shiftedBodies) body.ForgetShift();
        s_shiftedBodies.Clear();
    }

    /// <summary>Objects that hang under a body which moved by itself go back to where their own bodies are.</summary>
    static void PutBackDisplaced()
    {
        s_parent = null;
        for (int i = 0; i < s_displacedBodies.Count; i++) s_displacedBodies[i].PutBack();
        s_displacedBodies.Clear();
    }

    static void ClearChanges()
    {
        s_movedBodies.Clear();
        s_displacedBodies.Clear();
        s_changedColliders.Clear();
        s_reweighedBodies.Clear();
        s_shiftedBodies.Clear();
        s_prepared.Clear();
        s_shown.Clear();
        s_parent = null;
    }
}
