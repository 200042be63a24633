using System.Numerics;

namespace Engine.Maths;

/// <summary>A rectangle by its lower left corner and its size; y points up.</summary>
public readonly record struct Area(Vector2 Min, Vector2 Size)
{
    public Area(float x, float y, float width, float height) : this(new Vector2(x, y), new Vector2(width, height)) { }

    public float X => Min.X;

    public float Y => Min.Y;

    public float Width => Size.X;

    public float Height => Size.Y;

    public Vector2 Max => Min + Size;

    public Vector2 Center => Min + Size / 2;

    public static Area Between(Vector2 min, Vector2 max) => new(min, max - min);

    /// <summary>The lower and left edges belong to the area, the upper and right ones don't.</summary>
    public bool Contains(Vector2 point) =>
        point.X >= Min.X && point.Y >= Min.Y && point.X < Min.X + Size.X && point.Y < Min.Y + Size.Y;

    public bool Overlaps(Area other) =>
        Min.X < other.Min.X + other.Size.X && other.Min.X < Min.X + Size.X
        && Min.Y < other.Min.Y + other.Size.Y && other.Min.Y < Min.Y + Size.Y;

    /// <summary>The point at a share of the width and height: (0, 0) is the lower left corner, (1, 1) the upper right.</summary>
    public Vector2 At(Vector2 share) => Min + Size * share;

    /// <summary>The reverse of <see cref="At"/>; 0 along a side without length.</summary>
    public Vector2 ShareOf(Vector2 point) => new(
        Size.X != 0 ? (point.X - Min.X) / Size.X : 0,
        Size.Y != 0 ? (point.Y - Min.Y) / Size.Y : 0);

    /// <summary>The smallest area around both.</summary>
    public Area With(Area other) => Between(Vector2.Min(Min, other.Min), Vector2.Max(Max, other.Max));

    /// <summary>Larger by a margin on every side, or smaller by a negative one.</summary>
    public Area Grown(float margin) => new(Min - new Vector2(margin), Size + new Vector2(2 * margin));
}
