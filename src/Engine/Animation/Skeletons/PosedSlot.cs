using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.Animation;

/// <summary>A slot's current sprite and transform.</summary>
sealed class PosedSlot(Slot slot, PosedBone bone, int index)
{
    readonly Matrix3x2 m_place = Skeleton.Place(slot.Position, slot.Rotation, slot.Scale);

    public Sprite? Sprite { get; set; } = slot.Sprite;

    public Color Color { get; set; } = slot.Color;

    /// <summary>How many places further to the front than at rest.</summary>
    public int Order { get; set; }

    public int Depth => index + Order;

    public bool IsVisible => Sprite != null && Color.A > 0;

    /// <summary>The sprite's corners in the figure, in design pixels: lower left, upper left, upper right, lower right.</summary>
    public void GetCorners(Span<Vector2> corners)
    {
        var place = m_place * bone.Place;
        var (min, max) = (-Sprite!.Pivot * Sprite.DesignSize, (Vector2.One - Sprite.Pivot) * Sprite.DesignSize);
        corners[0] = Vector2.Transform(min, place);
        corners[1] = Vector2.Transform(new Vector2(min.X, max.Y), place);
        corners[2] = Vector2.Transform(max, place);
        corners[3] = Vector2.Transform(new Vector2(max.X, min.Y), place);
    }
}
