using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Shows a texture, or a part of it: photos, drawn pictures, patterns that slide along.</summary>
public sealed class RawImage : Graphic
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

    /// <summary>What shows of the texture, as shares of it. Beyond the texture's edge it repeats, if the texture does.</summary>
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

    protected override void Draw(QuadList quads) =>
        quads.Add(m_texture, Rect.Area, new Vector4(m_part.Min, m_part.Max.X, m_part.Max.Y), Color.ToRgba32(), QuadEdges.All);
}
