using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Clips the descendants to the object's rectangle, with square, rounded or soft edges.</summary>
public sealed class ClipRect : Clip, IRectChanged
{
    /// <summary>Of the corners.</summary>
    [Authored] public float Radius { get; set { if (Set(ref field, value)) Repaint(); } }

    /// <summary>The width of the border in which things fade out.</summary>
    [Authored] public float Softness { get; set { if (Set(ref field, value)) Repaint(); } }

    /// <summary>How much is cut off inside the rectangle: left, top, right, bottom. Negative values show more.</summary>
    [Authored] public Vector4 Padding { get; set { if (Set(ref field, value)) Repaint(); } }

    internal override Area Area
    {
        get
        {
            var area = Rect.Area;
            var min = area.Min + new Vector2(Padding.X, Padding.W);
            return Area.Between(min, Vector2.Max(min, area.Max - new Vector2(Padding.Z, Padding.Y)));
        }
    }

    public override bool TakesTouch(Vector2 screenPoint) =>
        Rect.TryFromScreen(screenPoint, out var point) && Area.Contains(point);

    void IRectChanged.OnRectChanged() => Repaint();

    internal override Texture? Describe(ref MaskEntry mask)
    {
        mask.Shape.Z = MathF.Min(Radius, MathF.Min(mask.Shape.X, mask.Shape.Y));
        mask.Shape.W = Softness;
        return null;
    }
}
