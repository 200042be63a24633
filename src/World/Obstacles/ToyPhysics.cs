using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>How toys tumble, slide and bounce.</summary>
static class ToyPhysics
{
    /// <summary>Toys tumble more readily than solid bodies would.</summary>
    const float AngularInertiaMultiplier = 0.45f;

    const float Bounciness = 0.175f;

    /// <param name="level">What the level wants instead.</param>
    /// <param name="centerOfMass">Marks it if it is not the middle.</param>
    /// <param name="isSolid">Take the inertia of a solid body of the collider's shape.</param>
    public static void SetUp(Rigidbody body, float mass, LevelPhysics? level, SceneObject? centerOfMass, bool isSolid)
    {
        body.Mass = level != null ? level.Mass : mass;
        if (level != null) (body.LinearDamping, body.AngularDamping) = (level.LinearDamping, level.AngularDamping);
        if (centerOfMass != null) body.CenterOfMass = body.Owner.ToLocal(centerOfMass.Position);
        else if (isSolid) ApplySolidInertia(body);
        var controller = LevelInPlay.Current;
        if (controller == null) return;
        body.MaxLinearSpeed = controller.ObstacleImpactMaxLinearSpeed;
        body.MaxAngularSpeed = controller.ObstacleImpactMaxAngularSpeed;
    }

    public static PhysicsMaterial CreateMaterial(
        string name, float dynamicFriction, float staticFriction, CombineRule frictionRule, LevelPhysics? level)
    {
        if (level != null) (dynamicFriction, staticFriction) = (level.DynamicFriction, level.StaticFriction);
        return new PhysicsMaterial
        {
            Name = name,
            DynamicFriction = dynamicFriction,
            StaticFriction = MathF.Max(staticFriction, dynamicFriction),
            Bounciness = level?.Bounciness ?? Bounciness,
            FrictionRule = frictionRule,
            BounceRule = CombineRule.Minimum,
        };
    }

    static void ApplySolidInertia(Rigidbody body)
    {
        var source = body.Owner.GetBelow<IInertiaTensorSource>();
        if (source == null) return;
        var inertia = source.SolidInertiaTensor(body.Mass);
        if (MathF.Min(inertia.X, MathF.Min(inertia.Y, inertia.Z)) <= 0) return;
        body.InertiaRotation = Quaternion.Inverse(body.Owner.Rotation) * source.Owner.Rotation;
        body.Inertia = inertia * AngularInertiaMultiplier;
    }
}
