using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Clips the descendants to the object's rectangle, with square, rounded or soft edges.</summary>
public sealed class ClipRect : Clip, IRectChanged
{
    float m_radius;
    float m_softness;
    Vector4 m_padding;

    /// <summary>Of the corners.</summary>
    [Authored]
    public float Radius
    {
        get => m_radius;
        set => Change(ref m_radius, value);
    }

    /// <summary>The width of the border in which things fade out.</summary>
    [Authored]
    public float Softness
    {
        get => m_softness;
        set => Change(ref m_softness, value);
    }

    /// <summary>How much is cut off inside the rectangle: left, top, right, bottom. Negative values show more.</summary>
    [Authored]
    public Vector4 Padding
    {
        get => m_padding;
        set => Change(ref m_padding, value);
    }

    internal override Area Area
    {
        get
        {
            var area = Rect.Area;
            var min = area.Min + new Vector2(m_padding.X, m_padding.W);
            return Area.Between(min, Vector2.Max(min, area.Max - new Vector2(m_padding.Z, m_padding.Y)));
        }
    }

    public override bool TakesTouch(Vector2 screenPoint) =>
        Rect.TryFromScreen(screenPoint, out var point) && Area.Contains(point);

    void IRectChanged.OnRectChanged() => Repaint();

    internal override Texture? Describe(ref MaskEntry mask)
    {
        mask.Shape.Z = MathF.Min(m_radius, MathF.Min(mask.Shape.X, mask.Shape.Y));
        mask.Shape.W = m_softness;
        return null;
    }

    void Change<T>(ref T field, T value) where T : IEquatable<T>
    {
        ThrowIfDead();
        if (field.Equals(value)) return;
        field = value;
        Repaint();
    }
}
