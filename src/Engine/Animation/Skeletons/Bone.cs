using System.Numerics;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>A joint of a <see cref="Skeleton"/> in its rest pose. Child bones and slots move with it.</summary>
sealed class Bone
{
    [Authored] public string Name { get; private set; } = "";

    /// <summary>A bone written before this one; empty for the skeleton itself.</summary>
    [Authored] public string Parent { get; private set; } = "";

    /// <summary>From the parent, in pixels of the design.</summary>
    [Authored] public Vector2 Position { get; private set; }

    /// <summary>Degrees, to the left.</summary>
    [Authored] public float Rotation { get; private set; }

    [Authored] public Vector2 Scale { get; private set; } = Vector2.One;
}
