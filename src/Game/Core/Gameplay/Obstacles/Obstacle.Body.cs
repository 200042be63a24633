using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Weight, friction and inertia.</summary>
public partial class Obstacle
{
    const float GlobalMassMultiplier = 1.1f;
    const float LeastMass = 0.25f;

    /// <summary>Toys tumble more readily than solid bodies would.</summary>
    const float GlobalAngularInertiaMultiplier = 0.45f;

    const float Bounciness = 0.175f;

    static readonly List<Collider> s_colliders = new(32);

    /// <summary>Mass per cell.</summary>
    [Authored] float m_density = 1;

    [Authored] float m_additiveMass;

    /// <summary>Marks the centre of mass if it is not the middle.</summary>
    [Authored] SceneObject? m_centerOfMass;

    /// <summary>Take the inertia of a solid body of the collider's shape.</summary>
    [Authored] bool m_useAnalyticInertia = true;

    [Authored] float m_dynamicFriction = 0.6f;
    [Authored] float m_staticFriction = 0.6f;
    [Authored] CombineRule m_frictionCombine;

    /// <summary>Turn the toy by a random number of quarters. Only for those that are as wide as they are deep.</summary>
    [Authored] bool m_applyRandomRotation = true;

    Rigidbody? m_body;
    LevelPhysics? m_levelPhysics;
    bool m_isSetUp;

    public float ComputeMass()
    {
        var extents = Owner.LocalScale * m_size;
        return MathF.Max((m_additiveMass + m_density * extents.X * extents.Y * extents.Z) * GlobalMassMultiplier, LeastMass);
    }

    void TurnRandomly() =>
        Owner.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitY, Rng.Shared.Below(4) * MathF.PI / 2);

    /// <summary>Once, before the toy first moves or is touched.</summary>
    void SetUpPhysics()
    {
        if (m_isSetUp) return;
        m_isSetUp = true;
        m_airborneSince = Time.Now;
        (s_obstacleLayer, s_platformLayer) = (Layers.Find("Obstacle"), Layers.Find("LevelPlatform"));
        if (m_common != null)
        {
            if (m_common.BrokenPiecesRoot != null) m_common.BrokenPiecesRoot.SetActive(false);
            if (m_common.PierceBrokenPiecesRoot != null) m_common.PierceBrokenPiecesRoot.SetActive(false);
        }

        if (m_levelPhysics != null) ScaleColliders(m_levelPhysics.ColliderScale);
        if (m_body != null) SetUpBody(m_body);
        ApplyMaterial();
    }

    void SetUpBody(Rigidbody body)
    {
        body.Mass = m_levelPhysics != null ? m_levelPhysics.Mass : ComputeMass();
        if (m_levelPhysics != null)
            (body.LinearDamping, body.AngularDamping) = (m_levelPhysics.LinearDamping, m_levelPhysics.AngularDamping);
        if (m_centerOfMass != null) body.CenterOfMass = Owner.ToLocal(m_centerOfMass.Position);
        else if (m_useAnalyticInertia) ApplySolidInertia(body);
        var level = LevelController.Instance;
        if (level == null) return;
        (body.MaxLinearSpeed, body.MaxAngularSpeed) = (level.ObstacleImpactMaxLinearSpeed, level.ObstacleImpactMaxAngularSpeed);
    }

    void ApplySolidInertia(Rigidbody body)
    {
        var source = Owner.GetBelow<IInertiaTensorSource>();
        if (source == null) return;
        var inertia = source.SolidInertiaTensor(body.Mass);
        if (MathF.Min(inertia.X, MathF.Min(inertia.Y, inertia.Z)) <= 0) return;
        body.InertiaRotation = Quaternion.Inverse(Owner.Rotation) * source.Owner.Rotation;
        body.Inertia = inertia * GlobalAngularInertiaMultiplier;
    }

    /// <summary>Applies the physics material to the toy and its pieces.</summary>
    void ApplyMaterial()
    {
        float dynamicFriction = m_levelPhysics?.DynamicFriction ?? m_dynamicFriction;
        var material = new PhysicsMaterial
        {
            Name = Owner.Name,
            DynamicFriction = dynamicFriction,
            StaticFriction = MathF.Max(m_levelPhysics?.StaticFriction ?? m_staticFriction, dynamicFriction),
            Bounciness = m_levelPhysics?.Bounciness ?? Bounciness,
            FrictionRule = m_frictionCombine,
            BounceRule = CombineRule.Minimum,
        };
        foreach (var collider in CollidersBelow(includeInactive: true)) collider.Material = material;
    }

    /// <summary>Primitive colliders take the size that a level asks for; computed ones keep theirs.</summary>
    void ScaleColliders(Vector3 scale)
    {
        if (Vector3.DistanceSquared(scale, Vector3.One) < 1e-8f) return;
        foreach (var collider in CollidersBelow(includeInactive: false))
        {
            if (collider is not ConvexCollider convex || convex.IsTrigger || convex.Get<ComputedCollider>() != null) continue;
            convex.Points = Array.ConvertAll(convex.Points, point => point * scale);
        }
    }

    /// <summary>The list is reused by the next call.</summary>
    List<Collider> CollidersBelow(bool includeInactive)
    {
        s_colliders.Clear();
        Owner.GetAllBelow(s_colliders, includeInactive);
        return s_colliders;
    }
}
