using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A ribbon along the path that the object has moved. It starts at the object.</summary>
public sealed class TrailRenderer : Renderer, ISortedDrawable
{
    static readonly List<RibbonPoint> s_points = [];

    readonly List<(Vector3 Place, float Time)> m_way = [];
    float m_time;

    /// <summary>In units, from the start to the end.</summary>
    [Authored] public Curve Width { get; set; } = Curve.Constant(1);

    [Authored] public float WidthFactor { get; set; } = 0.1f;

    /// <summary>From the start to the end.</summary>
    [Authored] public Gradient Color { get; set; } = new();

    /// <summary>Seconds that a point of the trail stays visible.</summary>
    [Authored] public float Lifetime { get; set; } = 0.5f;

    /// <summary>Distance between two points of the trail.</summary>
    [Authored] public float Spacing { get; set; } = 0.1f;

    /// <summary>While off, the trail grows no longer and fades away.</summary>
    [Authored] public bool Emitting { get; set; } = true;

    protected override bool KeepsBounds => false;

    int PointCount => m_way.Count + (Emitting ? 1 : 0);

    /// <summary>Clears the trail, as after a teleport.</summary>
    public void Clear() => m_way.Clear();

    public override void OnEnable()
    {
        SortedDrawables.Add(this);
        Clear();
    }

    public override void OnDisable() => SortedDrawables.Remove(this);

    public override void OnLateUpdate()
    {
        m_time += Time.Delta;
        var place = Owner.Position;
        if (Emitting && (m_way.Count == 0 || Vector3.Distance(m_way[^1].Place, place) >= Spacing)) m_way.Add((place, m_time));

        int old = 0;
        while (old < m_way.Count && m_time - m_way[old].Time > Lifetime) old++;
        if (old > 0) m_way.RemoveRange(0, old);
    }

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
            s_points.Add(new RibbonPoint(PointAt(i), Width.Evaluate(share) * WidthFactor, Color.Evaluate(share), share));
        }

        CameraLoop.Scene.Ribbons.Add(CollectionsMarshal.AsSpan(s_points), context.Camera.Owner.Position);
        CameraLoop.Scene.Ribbons.Draw(Material, OverridesOrNone);
    }

    protected override Bounds Measure()
    {
        var bounds = Bounds.Empty;
        for (int i = 0; i < PointCount; i++) bounds = bounds.Union(PointAt(i));
        return bounds.IsEmpty ? default : bounds.Grow(WidthFactor).Transform(Owner.WorldToLocal);
    }

    /// <summary>In the world, from the start to the end.</summary>
    Vector3 PointAt(int index)
    {
        if (Emitting && index == 0) return Owner.Position;
        return m_way[m_way.Count - 1 - (Emitting ? index - 1 : index)].Place;
    }

    float Length()
    {
        float length = 0;
        for (int i = 1; i < PointCount; i++) length += Vector3.Distance(PointAt(i - 1), PointAt(i));
        return length;
    }
}
