using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>Sets a contact's friction and bounciness from the materials of both colliders.</summary>
static class Surfaces
{
    /// <summary>Faster than this, things slide and the dynamic friction counts.</summary>
    const float SlidingSpeed = 0.05f;

    static readonly PhysicsMaterial s_plain = new() { Name = "plain" };
    static int s_version;

    // Some touching pair has more static than dynamic friction, so it must be checked for sliding.
    static bool s_someoneSticks;

    /// <summary>A new contact, before it is solved.</summary>
    public static void Meet(ref ContactData data, Collider a, Collider b)
    {
        var (first, second) = (MaterialOf(a), MaterialOf(b));
        data.Friction = Friction(data, first, second);
        float bounce = Mix(first.Bounciness, second.Bounciness, Later(first.BounceRule, second.BounceRule));
        data.Restitution = bounce;
        if ((data.UsageMask & ContactData.MaskContact0) != 0) SetBounce(data, ref data.Contact0, bounce);
        if ((data.UsageMask & ContactData.MaskContact1) != 0) SetBounce(data, ref data.Contact1, bounce);
        if ((data.UsageMask & ContactData.MaskContact2) != 0) SetBounce(data, ref data.Contact2, bounce);
        if ((data.UsageMask & ContactData.MaskContact3) != 0) SetBounce(data, ref data.Contact3, bounce);
    }

    /// <summary>Before a step: takes over changed materials, and tells sliding from resting where it matters.</summary>
    public static void Refresh()
    {
        bool isChanged = s_version != PhysicsMaterial.Version;
        if (!isChanged && !s_someoneSticks) return;
        s_version = PhysicsMaterial.Version;
        s_someoneSticks = false;
        var contacts = PhysicsWorld.Solver.RawData;
        foreach (ref var data in isChanged ? contacts.Contacts : contacts.ActiveContacts)
        {
            var (a, b) = (PhysicsWorld.ShapeOf(data.Key.Key1).Collider, PhysicsWorld.ShapeOf(data.Key.Key2).Collider);
            data.Friction = Friction(data, MaterialOf(a), MaterialOf(b));
        }
    }

    static PhysicsMaterial MaterialOf(Collider collider) => collider.Material != null ? collider.Material : s_plain;

    static float Friction(in ContactData data, PhysicsMaterial a, PhysicsMaterial b)
    {
        var rule = Later(a.FrictionRule, b.FrictionRule);
        float sliding = Mix(a.DynamicFriction, b.DynamicFriction, rule);
        float resting = Mix(a.StaticFriction, b.StaticFriction, rule);
        if (resting == sliding) return sliding;
        s_someoneSticks = true;
        return IsSliding(data) ? sliding : resting;
    }

    static bool IsSliding(in ContactData data)
    {
        var velocity = ApproachOf(data, data.Contact0);
        var normal = data.Contact0.Normal;
        return (velocity - normal * JVector.Dot(velocity, normal)).LengthSquared() > SlidingSpeed * SlidingSpeed;
    }

    /// <summary>The solver has a fixed speed below which nothing bounces, so the bounce is worked out here.</summary>
    static void SetBounce(in ContactData data, ref ContactData.Contact contact, float bounce)
    {
        float speed = -JVector.Dot(ApproachOf(data, contact), contact.Normal);
        contact.Bias = speed > Physics.BounceThreshold ? bounce * speed : 0;
    }

    static JVector ApproachOf(in ContactData data, in ContactData.Contact contact)
    {
        ref var first = ref data.Body1.Data;
        ref var second = ref data.Body2.Data;
        return second.Velocity + second.AngularVelocity % contact.RelativePosition2
            - first.Velocity - first.AngularVelocity % contact.RelativePosition1;
    }

    static CombineRule Later(CombineRule a, CombineRule b) => a > b ? a : b;

    static float Mix(float a, float b, CombineRule rule) => rule switch
    {
        CombineRule.Average => (a + b) / 2,
        CombineRule.Minimum => MathF.Min(a, b),
        CombineRule.Multiply => a * b,
        _ => MathF.Max(a, b),
    };
}
