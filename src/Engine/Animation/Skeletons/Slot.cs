using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>A sprite attached to a bone of a <see cref="Skeleton"/>.</summary>
sealed class Slot
{
    [Authored] public string Name { get; private set; } = "";

    /// <summary>The one of the slot's own name, unless written.</summary>
    [Authored] public string Bone { get; private set; } = "";

    [Authored] public Sprite? Sprite { get; private set; }

    [Authored] public Color Color { get; private set; } = Color.White;

    /// <summary>From the bone, in pixels of the design.</summary>
    [Authored] public Vector2 Position { get; private set; }

    [Authored] public float Rotation { get; private set; }

    [Authored] public Vector2 Scale { get; private set; } = Vector2.One;

    public string BoneName => Bone.Length > 0 ? Bone : Name;
}
