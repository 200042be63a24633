using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A surface's friction and bounciness. It can be changed and swapped at any time.</summary>
public sealed class PhysicsMaterial : DataAsset
{
    float m_staticFriction = 0.6f;
    float m_dynamicFriction = 0.6f;
    float m_bounciness;
    CombineRule m_frictionRule;
    CombineRule m_bounceRule;

    /// <summary>Holds a resting body in its place.</summary>
    [Authored]
    public float StaticFriction { get => m_staticFriction; set => Change(ref m_staticFriction, MathF.Max(value, 0)); }

    /// <summary>Slows a sliding one.</summary>
    [Authored]
    public float DynamicFriction { get => m_dynamicFriction; set => Change(ref m_dynamicFriction, MathF.Max(value, 0)); }

    /// <summary>The share of its speed that a body keeps when it bounces, 0 to 1.</summary>
    [Authored]
    public float Bounciness { get => m_bounciness; set => Change(ref m_bounciness, value); }

    [Authored]
    public CombineRule FrictionRule { get => m_frictionRule; set => Change(ref m_frictionRule, value); }

    [Authored]
    public CombineRule BounceRule { get => m_bounceRule; set => Change(ref m_bounceRule, value); }

    /// <summary>Counts changes of any material, so that touching pairs know when to recombine their materials.</summary>
    internal static int Version { get; private set; }

    internal static void NoteChange() => Version++;

    static void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        NoteChange();
    }
}
