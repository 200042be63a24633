using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A surface's friction and bounciness. It can be changed and swapped at any time.</summary>
public sealed class PhysicsMaterial : DataAsset
{
    /// <summary>Holds a resting body in its place.</summary>
    [Authored]
    public float StaticFriction { get; set { if (Set(ref field, MathF.Max(value, 0))) NoteChange(); } } = 0.6f;

    /// <summary>Slows a sliding one.</summary>
    [Authored]
    public float DynamicFriction { get; set { if (Set(ref field, MathF.Max(value, 0))) NoteChange(); } } = 0.6f;

    /// <summary>The share of its speed that a body keeps when it bounces, 0 to 1.</summary>
    [Authored] public float Bounciness { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public CombineRule FrictionRule { get; set { if (Set(ref field, value)) NoteChange(); } }

    [Authored] public CombineRule BounceRule { get; set { if (Set(ref field, value)) NoteChange(); } }

    /// <summary>Counts changes of any material, so that touching pairs know when to recombine their materials.</summary>
    internal static int Version { get; private set; }

    internal static void NoteChange() => Version++;
}
