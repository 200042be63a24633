using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>How particles look over their life.</summary>
public sealed class ParticleLook
{
    [Authored] public ParticleMode Mode { get; set; }

    /// <summary>One for each particle, or all in turn over its life if <see cref="Frames"/> says so. Without any it is a soft dot.</summary>
    [Authored] public Sprite[] Sprites { get; set; } = [];

    /// <summary>Columns and rows of pictures that each sprite is cut into.</summary>
    [Authored] public Vector2 Tiles { get; set; } = Vector2.One;

    /// <summary>The number of the sprite over the life, from 0 to 1 for the last.</summary>
    [Authored] public MinMaxCurve? Frames { get; set; }

    /// <summary>Applied to the size at birth.</summary>
    [Authored] public MinMaxCurve? Size { get; set; }

    /// <summary>Applied to the height alone, for what is stretched or squeezed.</summary>
    [Authored] public MinMaxCurve? Height { get; set; }

    /// <summary>Multiplied with the colour at birth.</summary>
    [Authored] public MinMaxGradient? Color { get; set; }

    /// <summary>Degrees a second.</summary>
    [Authored] public MinMaxCurve? Spin { get; set; }

    /// <summary>0 covers what lies behind, 1 only adds light.</summary>
    [Authored] public float Additive { get; set; }

    /// <summary>Of stretched particles: their length over their width, and what their speed adds.</summary>
    [Authored] public Vector2 Stretch { get; set; } = new(1, 0.1f);

    /// <summary>The part of the size by which the picture is moved from the particle's place.</summary>
    [Authored] public Vector2 Offset { get; set; }

    [Authored] public Mesh? Mesh { get; set; }

    /// <summary>Speeds at which the values below begin and end.</summary>
    [Authored] public Vector2 SpeedRange { get; set; } = new(0, 1);

    [Authored] public MinMaxCurve? SizeBySpeed { get; set; }

    [Authored] public MinMaxGradient? ColorBySpeed { get; set; }
}
