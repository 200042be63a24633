using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Shows a texture, or a part of it: photos, drawn pictures, scrolling patterns.</summary>
public sealed class RawImage : Graphic, IPictured
{
    Texture? m_texture;
    Area m_part = new(0, 0, 1, 1);

    [Authored]
    public Texture? Texture
    {
        get => m_texture;
        set
        {
            ThrowIfDead();
            if (ReferenceEquals(m_texture, value)) return;
            m_texture = value;
            SetDirty();
        }
    }

    /// <summary>What shows of the texture, as shares of it. Beyond the texture's edges it is repeated.</summary>
    [Authored]
    public Area Part
    {
        get => m_part;
        set
        {
            ThrowIfDead();
            if (m_part == value) return;
            m_part = value;
            SetDirty();
        }
    }

    Texture? IPictured.Picture => m_texture;

    protected override void Draw(QuadList quads)
    {
        var (min, max) = (m_part.Min, m_part.Max);
        if (m_texture != null && (MathF.Min(min.X, min.Y) < 0 || MathF.Max(max.X, max.Y) > 1)) m_texture.Repeats = true;
        quads.Add(m_texture, Rect.Area, new Vector4(min, max.X, max.Y), Color.ToRgba32(), QuadEdges.All);
    }
}
