using Jitter2.Dynamics;

namespace Engine.Dynamics;

/// <summary>
/// Decides which broad-phase pairs may collide. A pair that is already in contact is unaffected when the answer changes, until
/// one of its colliders is disabled and enabled again.
/// </summary>
static class ContactFilter
{
    public static bool MayTouch(ColliderShape a, ColliderShape b)
    {
        ref var bodyA = ref a.RigidBody.Data;
        ref var bodyB = ref b.RigidBody.Data;
        if (!bodyA.IsActive && !bodyB.IsActive && !a.Collider.Home!.IsWaking && !b.Collider.Home!.IsWaking) return false;
        if (bodyA.MotionType != MotionType.Dynamic && bodyB.MotionType != MotionType.Dynamic) return false;
        return !a.Collider.IsTrigger && !b.Collider.IsTrigger && Touch(a.Collider, b.Collider);
    }

    /// <summary>What layers, ignored pairs and joints say about two colliders.</summary>
    public static bool Touch(Collider a, Collider b)
    {
        int layerA = a.Owner.Layer, layerB = b.Owner.Layer;
        if (!Physics.LayersTouch(layerA, layerB)) return false;
        if (a.Ignored != null && a.Ignored.Contains(b)) return false;
        PhysicsBody homeA = a.Home!, homeB = b.Home!;
        return !Excludes(homeA, layerB) && !Excludes(homeB, layerA) && !AreJoined(homeA, homeB);
    }

    static bool Excludes(PhysicsBody body, int layer) => !body.IsScenery && body.Component!.ExcludedLayers.Contains(layer);

    static bool AreJoined(PhysicsBody a, PhysicsBody b)
    {
        if (a.Joints.Count == 0 || b.Joints.Count == 0) return false;
        foreach (var joint in a.Joints)
        {
            if (joint.Parts(a, b)) return true;
        }

        return false;
    }
}
