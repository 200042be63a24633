using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A part of a texture that is drawn as one picture.</summary>
public sealed class Sprite : EngineObject
{
    public Sprite(
        string name, Texture texture, Area area,
        Vector4 border = default, Vector4 outset = default, Vector2? pivot = null, float pixelsPerUnit = 100, float scale = 1)
    {
        Name = name;
        (Texture, Area, Border, Outset) = (texture, area, border, outset);
        (Pivot, PixelsPerUnit, Scale) = (pivot ?? new Vector2(0.5f), pixelsPerUnit, scale);
    }

    /// <summary>The whole texture as a sprite.</summary>
    public Sprite(Texture texture, float pixelsPerUnit = 100)
        : this(texture.Name, texture, new Area(0, 0, texture.Width, texture.Height), pixelsPerUnit: pixelsPerUnit) { }

    public Texture Texture { get; }

    /// <summary>In texture pixels from the texture's lower left corner.</summary>
    public Area Area { get; }

    /// <summary>Left, bottom, right and top, in texture pixels: what keeps its size when the sprite is stretched.</summary>
    public Vector4 Border { get; }

    /// <summary>
    /// Left, bottom, right and top, in texture pixels: how far rims and shadows reach beyond the rectangle that an interface
    /// lays the sprite out in.
    /// </summary>
    public Vector4 Outset { get; }

    /// <summary>The point that stands at the object's position, from (0, 0) at the lower left to (1, 1).</summary>
    public Vector2 Pivot { get; }

    /// <summary>Design pixels a world unit.</summary>
    public float PixelsPerUnit { get; }

    /// <summary>Texture pixels a design pixel: 2 for art drawn at twice its size.</summary>
    public float Scale { get; }

    /// <summary>In design pixels.</summary>
    public Vector2 DesignSize => Area.Size / Scale;

    /// <summary>In design pixels: left, bottom, right and top.</summary>
    public Vector4 DesignBorder => Border / Scale;

    /// <summary>In design pixels: left, bottom, right and top.</summary>
    public Vector4 DesignOutset => Outset / Scale;

    /// <summary>In world units.</summary>
    public Vector2 Size => DesignSize / PixelsPerUnit;

    /// <summary>Texture coordinates of the lower left corner (x, y) and of the upper right one (z, w).</summary>
    public Vector4 TextureCoordinates => new(
        Area.X / Texture.Width,
        Area.Y / Texture.Height,
        (Area.X + Area.Width) / Texture.Width,
        (Area.Y + Area.Height) / Texture.Height);

    /// <param name="share">From (0, 0) at the sprite's lower left to (1, 1).</param>
    public Vector2 TextureCoordinateAt(Vector2 share) => Area.At(share) / new Vector2(Texture.Width, Texture.Height);
}
