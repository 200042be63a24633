using Jitter2.Collision;
using Jitter2.DataStructures;

namespace Engine.Dynamics;

/// <summary>
/// Tracks trigger overlaps. They are found and reported after each step, never within a call that moves or destroys.
/// </summary>
static class Triggers
{
    static readonly List<Watch> s_watches = [];
    static readonly List<(Collider Trigger, Collider Visitor, ContactCalls.ContactPhase ContactPhase)> s_events = [];
    static Found s_found = new([]);
    static int s_step;

    /// <summary>Pairs of triggers and colliders within them.</summary>
    public static int OverlapCount
    {
        get
        {
            int count = 0;
            foreach (var watch in s_watches) count += watch.Inside.Count;
            return count;
        }
    }

    public static void Add(Collider trigger) => s_watches.Add(new Watch(trigger));

    /// <summary>The trigger is switched off or gone; those inside leave it at the end of the next step.</summary>
    public static void Remove(Collider trigger)
    {
        foreach (var watch in s_watches)
        {
            if (ReferenceEquals(watch.Trigger, trigger)) watch.IsOff = true;
        }
    }

    public static void Clear()
    {
        s_watches.Clear();
        s_events.Clear();
    }

    public static void Check()
    {
        if (s_watches.Count == 0) return;
        s_step++;
        using var skinOff = ColliderShape.TrueSurfaces();
        for (int i = s_watches.Count - 1; i >= 0; i--)
        {
            var watch = s_watches[i];
            if (!watch.IsOff) Look(watch);
            CollectExits(watch);
            if (watch.IsOff) s_watches.RemoveAt(i);
        }
    }

    public static void Report()
    {
        for (int i = 0; i < s_events.Count; i++)
        {
            var (trigger, visitor, phase) = s_events[i];
            ContactCalls.DispatchTrigger(trigger, visitor, phase);
        }

        s_events.Clear();
    }

    static void Look(Watch watch)
    {
        foreach (var shape in watch.Trigger.Shapes)
        {
            s_found.Shapes.Clear();
            PhysicsWorld.Solver.DynamicTree.Query(ref s_found, shape.WorldBoundingBox);
            foreach (var other in s_found.Shapes)
            {
                if (MayOverlap(watch.Trigger, other.Collider)) Meet(watch, shape, other);
            }
        }
    }

    static void Meet(Watch watch, ColliderShape shape, ColliderShape other)
    {
        bool wasInside = watch.Inside.TryGetValue(other.Collider, out int step);
        if (wasInside && step == s_step) return;
        ref var own = ref shape.RigidBody.Data;
        ref var its = ref other.RigidBody.Data;
        bool isStill = wasInside && !own.IsActive && !its.IsActive;
        if (!isStill && !NarrowPhase.Overlap(shape, other, own.Orientation, its.Orientation, own.Position, its.Position)) return;
        watch.Inside[other.Collider] = s_step;
        if (!wasInside) s_events.Add((watch.Trigger, other.Collider, ContactCalls.ContactPhase.Begin));
    }

    static void CollectExits(Watch watch)
    {
        foreach (var (visitor, step) in watch.Inside)
        {
            if (step == s_step) continue;
            watch.Inside.Remove(visitor);
            s_events.Add((watch.Trigger, visitor, ContactCalls.ContactPhase.End));
        }
    }

    /// <summary>Scenery never enters scenery; two triggers are looked at from one side only.</summary>
    static bool MayOverlap(Collider trigger, Collider other)
    {
        PhysicsBody home = trigger.Home!, otherHome = other.Home!;
        if (home == otherHome || (home.IsScenery && otherHome.IsScenery)) return false;
        if (other.IsTrigger && other.InstanceId < trigger.InstanceId) return false;
        return ContactFilter.Touch(trigger, other);
    }

    sealed class Watch(Collider trigger)
    {
        public Collider Trigger { get; } = trigger;

        /// <summary>With the step in which each was last seen inside.</summary>
        public Dictionary<Collider, int> Inside { get; } = [];

        public bool IsOff { get; set; }
    }

    readonly struct Found(List<ColliderShape> shapes) : ISink<IDynamicTreeProxy>
    {
        public List<ColliderShape> Shapes => shapes;

        public void Add(in IDynamicTreeProxy proxy) => shapes.Add((ColliderShape)proxy);
    }
}
