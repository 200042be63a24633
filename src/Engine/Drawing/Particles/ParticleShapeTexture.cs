using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// A texture mapped onto a shape, which colours the particles and drops those spawned in its transparent parts.
/// </summary>
public sealed class ParticleShapeTexture
{
    SpritePixels? m_pixels;

    [Authored] public Sprite? Sprite { get; set; }

    /// <summary>Of a mesh: 0 lays the picture out by <see cref="Mesh.Uv"/>, 1 by <see cref="Mesh.Uv2"/>.</summary>
    [Authored] public int UvChannel { get; set; }

    /// <summary>Blends the four nearest pixels.</summary>
    [Authored] public bool IsBilinear { get; set; }

    [Authored] public ColorChannel ClipChannel { get; set; } = ColorChannel.Alpha;

    /// <summary>No particle is born where the <see cref="ClipChannel"/> is below this.</summary>
    [Authored] public float ClipThreshold { get; set; }

    [Authored] public bool GivesColor { get; set; } = true;

    [Authored] public bool GivesAlpha { get; set; } = true;

    /// <summary>Reads the picture, unless that was done before.</summary>
    internal SpritePixels? Prepare() =>
        Sprite == null ? null : m_pixels != null && m_pixels.Sprite == Sprite ? m_pixels : m_pixels = new SpritePixels(Sprite);

    internal ParticleStart Apply(in ParticleStart start)
    {
        if (Prepare() is not { IsEmpty: false } pixels) return start;
        var texel = pixels.At(start.Uv, IsBilinear);
        var tint = (GivesColor ? texel : Color.White).WithAlpha(GivesAlpha ? texel.A : 1);
        return start with { Color = start.Color * tint, IsClipped = texel.ToVector4()[(int)ClipChannel] < ClipThreshold };
    }
}
