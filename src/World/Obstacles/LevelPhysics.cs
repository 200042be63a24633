using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>A level's overrides of a toy's physics settings.</summary>
sealed class LevelPhysics
{
    const float LeastMass = 1e-4f;

    float m_mass = 1;
    float m_linearDamping;
    float m_angularDamping;

    public float Mass => MathF.Max(m_mass, LeastMass);

    public float DynamicFriction { get; private set; } = 0.6f;

    public float StaticFriction { get; private set; } = 0.6f;

    public float Bounciness { get; private set; }

    public float LinearDamping => MathF.Max(m_linearDamping, 0);

    public float AngularDamping => MathF.Max(m_angularDamping, 0);

    public Vector3 ColliderScale { get; private set; } = Vector3.One;

    /// <summary>Primitive colliders take the size that the level asks for; computed ones keep theirs.</summary>
    public void ScaleColliders(List<Collider> colliders)
    {
        var scale = ColliderScale;
        if (Vector3.DistanceSquared(scale, Vector3.One) < 1e-8f) return;
        foreach (var collider in colliders)
        {
            if (collider is not ConvexCollider convex || convex.IsTrigger || convex.Get<ComputedCollider>() != null) continue;
            convex.Points = Array.ConvertAll(convex.Points, point => point * scale);
        }
    }

    public void Write(JsonObject data, bool useAnalyticInertia)
    {
        data["physicsMass"] = m_mass;
        data["physicsDynamicFriction"] = DynamicFriction;
        data["physicsStaticFriction"] = StaticFriction;
        data["physicsBounciness"] = Bounciness;
        data["physicsLinearDamping"] = m_linearDamping;
        data["physicsAngularDamping"] = m_angularDamping;
        if (Vector3.DistanceSquared(ColliderScale, Vector3.One) >= 1e-10f) data["physicsColliderScale"] = ColliderScale.ToJson();
        data["physicsAnalyticInertia"] = useAnalyticInertia;
    }

    public void Read(JsonObject data)
    {
        m_mass = data.ReadFloat("physicsMass", m_mass);
        DynamicFriction = data.ReadFloat("physicsDynamicFriction", DynamicFriction);
        StaticFriction = data.ReadFloat("physicsStaticFriction", StaticFriction);
        Bounciness = data.ReadFloat("physicsBounciness", Bounciness);
        m_linearDamping = data.ReadFloat("physicsLinearDamping", m_linearDamping);
        m_angularDamping = data.ReadFloat("physicsAngularDamping", m_angularDamping);
        ColliderScale = data.ReadVector("physicsColliderScale", ColliderScale);
    }
}
