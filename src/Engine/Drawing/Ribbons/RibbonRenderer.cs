using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Base of what is drawn as a ribbon along a row of points.</summary>
public abstract class RibbonRenderer : Renderer, ISortedDrawable
{
    static readonly List<RibbonPoint> s_points = [];

    static readonly VertexAttribute[] s_layout =
        [new(0, 3, 0), new(1, 4, 12, VertexNumber.Byte, Normalized: true), new(2, 2, 16), new(3, 3, 24)];

    /// <summary>How shaders read a ribbon's edge: see ribbon.glsl.</summary>
    public static ReadOnlySpan<VertexAttribute> Layout => s_layout;

    /// <summary>In units, from the start to the end.</summary>
    [Authored] public Curve Width { get; set; } = Curve.Constant(1);

    [Authored] public float WidthFactor { get; set; } = 0.1f;

    /// <summary>From the start to the end.</summary>
    [Authored] public Gradient Color { get; set; } = new();

    /// <summary>Units after which the texture repeats; 0 draws it out over the whole length.</summary>
    [Authored] public float TextureLength { get; set; }

    protected abstract int PointCount { get; }

    protected override bool KeepsBounds => false;

    public override void OnEnable() => SortedDrawables.Add(this);

    public override void OnDisable() => SortedDrawables.Remove(this);

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (PointCount < 2) return;
        MarkSeen();
        s_points.Clear();
        float length = 0, total = Length();
        for (int i = 0; i < PointCount; i++)
        {
            if (i > 0) length += Vector3.Distance(PointAt(i - 1), PointAt(i));
            float share = total > 0 ? length / total : 0;
            s_points.Add(new RibbonPoint(
                PointAt(i), Width.Evaluate(share) * WidthFactor,
                Color.Evaluate(share), TextureLength > 0 ? length / TextureLength : share));
        }

        CameraLoop.Scene.Ribbons.Add(CollectionsMarshal.AsSpan(s_points), context.Camera.Owner.Position);
        CameraLoop.Scene.Ribbons.Draw(Material, OverridesOrNone);
    }

    /// <summary>In the world, from the start to the end.</summary>
    protected abstract Vector3 PointAt(int index);

    protected override Bounds Measure()
    {
        var bounds = Bounds.Empty;
        for (int i = 0; i < PointCount; i++) bounds = bounds.Union(PointAt(i));
        return bounds.IsEmpty ? default : bounds.Grow(WidthFactor).Transform(Owner.WorldToLocal);
    }

    float Length()
    {
        float length = 0;
        for (int i = 1; i < PointCount; i++) length += Vector3.Distance(PointAt(i - 1), PointAt(i));
        return length;
    }
}

/// <summary>A point on the centre line of a ribbon.</summary>
/// <param name="Along">The texture's coordinate along the ribbon.</param>
readonly record struct RibbonPoint(Vector3 Position, float Width, Color Color, float Along);
