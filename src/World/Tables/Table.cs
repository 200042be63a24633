using System.Numerics;
using System.Text.Json.Nodes;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// A platform with a top of any size. Model and collider are authored once; what lies near the rim keeps its shape, and the
/// middle stretches.
/// </summary>
public class Table : Platform
{
    const float Parallel = 1e-6f;

    /// <summary>Along the table's own x and z.</summary>
    [Authored] Vector2 m_size = new(4, 4);

    /// <summary>Draws the top.</summary>
    [Authored] MeshRenderer? m_filter;

    /// <summary>For a table with straight sides.</summary>
    [Authored] BoxCollider? m_collider;

    /// <summary>For a round table, in place of the box.</summary>
    [Authored] ConvexCollider? m_meshCollider;

    /// <summary>The top as modelled.</summary>
    [Authored] Mesh? m_master;

    /// <summary>The vertices of a round table's collider, modelled for the same size. Defaults to those of the top.</summary>
    [Authored] Mesh? m_masterCollider;

    /// <summary>A top for tables that are too small for the rim. They are at least as large as it was modelled.</summary>
    [Authored] Mesh? m_thinMaster;

    /// <summary>The width of the rim that keeps its shape; 0 stretches everything.</summary>
    [Authored] Vector2 m_border;

    [Authored] readonly List<TablePart> m_parts = [];

    /// <summary>The collider's corner radius, seen from above. With 0 and no bevel it is a plain box.</summary>
    [Authored] float m_cornerRadius;

    /// <summary>1 cuts the corners straight, more make them rounder.</summary>
    [Authored] int m_cornerSegments = 2;

    /// <summary>How far the collider's top stops short of its sides.</summary>
    [Authored] float m_topBevel;

    readonly MeshCopy m_top = new();
    ConvexCollider? m_edgeCollider;
    Vector4 m_edgeColliderKey;

    public Renderer? SurfaceRenderer => m_filter;

    public Vector2 Size => m_size;

    public bool IsRound => m_meshCollider != null;

    public override void OnEnable()
    {
        base.OnEnable();
        Apply();
    }

    public override void OnDestroy()
    {
        m_top.Release();
        foreach (var part in m_parts) part.Copy.Release();
    }

    public override void WriteCustomData(JsonObject data)
    {
        base.WriteCustomData(data);
        data["w"] = m_size.X;
        data["d"] = m_size.Y;
    }

    public override void ReadCustomData(JsonObject? data)
    {
        base.ReadCustomData(data);
        if (data != null) m_size = new Vector2(data.ReadFloat("w", m_size.X), data.ReadFloat("d", m_size.Y));
        Apply();
    }

    /// <summary>Fills a list with all that makes up the table's body: the top, and every part that stretches with it.</summary>
    public void GetBodyFilters(List<MeshRenderer> into)
    {
        into.Clear();
        if (m_filter != null) into.Add(m_filter);
        foreach (var part in m_parts)
        {
            if (!part.Rigid && part.Filter != null) into.Add(part.Filter);
        }
    }

    /// <summary>Brings model and collider to the table's size.</summary>
    public void Apply()
    {
        if (m_master == null || m_filter == null) return;
        var (master, size) = (m_master, m_size);
        if (m_thinMaster != null && !(NineSlice.RimFits(size.X, m_border.X) && NineSlice.RimFits(size.Y, m_border.Y)))
        {
            master = m_thinMaster;
            size = Vector2.Max(size, FlatHalf(master) * 2);
        }

        m_filter.Mesh = SliceInto(m_top, master, size);
        if (m_collider != null)
        {
            var bounds = master.Bounds;
            m_collider.Center = new Vector3(0, bounds.Center.Y, 0);
            m_collider.Size = new Vector3(size.X, bounds.Size.Y, size.Y);
            RebuildEdgeCollider(m_collider, size);
        }

        if (m_meshCollider != null)
            m_meshCollider.Points = SliceCorners(m_masterCollider != null ? m_masterCollider : master, size);
        ApplyParts(new NineSlice(FlatHalf(master), size / 2, m_border));
    }

    /// <summary>Maps a world point on the table as modelled to the resized table.</summary>
    public Vector3 FootprintPoint(Vector3 nativeWorld)
    {
        if (m_master == null || m_filter == null) return nativeWorld;
        var top = m_filter.Owner;
        return top.ToWorld(new NineSlice(FlatHalf(m_master), m_size / 2, m_border).Map(top.ToLocal(nativeWorld)));
    }

    static Vector2 FlatHalf(Mesh mesh) => new(mesh.Bounds.Extents.X, mesh.Bounds.Extents.Z);

    Mesh SliceInto(MeshCopy copy, Mesh master, Vector2 size)
    {
        var slice = new NineSlice(FlatHalf(master), size / 2, m_border);
        var vertices = master.Positions.Items.ToArray();
        foreach (ref var vertex in vertices.AsSpan()) vertex = slice.Map(vertex);
        return copy.Write(master, vertices);
    }

    Vector3[] SliceCorners(Mesh master, Vector2 size)
    {
        var slice = new NineSlice(FlatHalf(master), size / 2, m_border);
        var corners = new HashSet<Vector3>();
        foreach (var vertex in master.Positions.Items) corners.Add(slice.Map(vertex));
        return [.. corners];
    }

    /// <summary>Each part is stretched in the top's axes, wherever it hangs.</summary>
    void ApplyParts(in NineSlice slice)
    {
        foreach (var part in m_parts)
        {
            if (part.Filter == null || part.Master == null) continue;
            var toTop = part.Filter.Owner.LocalToWorld * m_filter!.Owner.WorldToLocal;
            Matrix4x4.Invert(toTop, out var fromTop);
            var vertices = part.Master.Positions.Items.ToArray();
            var center = Vector3.Transform(part.Master.Bounds.Center, toTop);
            var shift = Vector3.TransformNormal(slice.Map(center) - center, fromTop);
            foreach (ref var vertex in vertices.AsSpan())
                vertex = part.Rigid ? vertex + shift : Vector3.Transform(slice.Map(Vector3.Transform(vertex, toTop)), fromTop);
            part.Filter.Mesh = part.Copy.Write(part.Master, vertices);
        }
    }

    /// <summary>Replaces the plain box by a collider with rounded corners and bevelled edges.</summary>
    void RebuildEdgeCollider(BoxCollider box, Vector2 size)
    {
        if (m_cornerRadius <= 0 && m_topBevel <= 0) return;
        float radius = m_cornerRadius * MathF.Min(
            NineSlice.RimScale(size.X / 2, m_border.X), NineSlice.RimScale(size.Y / 2, m_border.Y));
        var key = new Vector4(size, radius, m_topBevel + m_cornerSegments * 1000);
        if (m_edgeCollider != null && key == m_edgeColliderKey) return;
        m_edgeColliderKey = key;
        if (m_edgeCollider == null)
        {
            var edge = new SceneObject("EdgeCollider", box.Owner) { Layer = box.Owner.Layer, Tag = box.Owner.Tag };
            m_edgeCollider = edge.Add<ConvexCollider>();
        }

        m_edgeCollider.Material = box.Material;
        m_edgeCollider.Points = TableColliderBuilder.Build(box.Center, box.Size, radius, m_cornerSegments, m_topBevel);
        box.Enabled = false;
    }

    /// <summary>Whether a line of sight runs below the table's top.</summary>
    /// <param name="margin">How much wider than the top the space below counts, in the world.</param>
    public bool PassesUnderTop(in Ray ray, float margin)
    {
        if (!TryGetTop(out var top, out var node)) return false;
        Vector3 from = node.ToLocal(ray.Origin), way = node.VectorToLocal(ray.Direction);
        float start = 0, end = float.PositiveInfinity;
        if (MathF.Abs(way.Y) < Parallel)
        {
            if (from.Y > top.Max.Y) return false;
        }
        else
        {
            float crossing = (top.Max.Y - from.Y) / way.Y;
            if (way.Y < 0) start = MathF.Max(crossing, 0);
            else end = crossing;
            if (end < start) return false;
        }

        var scale = Vector3.Max(Vector3.Abs(node.LossyScale), new Vector3(1e-4f));
        var half = new Vector2(top.Extents.X + margin / scale.X, top.Extents.Z + margin / scale.Z);
        var flatFrom = new Vector2(from.X - top.Center.X, from.Z - top.Center.Z);
        var flatWay = new Vector2(way.X, way.Z);
        return m_meshCollider != null
            ? MeetsEllipse(flatFrom, flatWay, half, start, end)
            : ClipSlab(flatFrom.X, flatWay.X, half.X, ref start, ref end)
                && ClipSlab(flatFrom.Y, flatWay.Y, half.Y, ref start, ref end);
    }

    /// <summary>The bounds of the top, in the local space of the returned object.</summary>
    bool TryGetTop(out Bounds top, out SceneObject node)
    {
        (top, node) = (default, Owner);
        if (m_collider != null && m_meshCollider == null)
        {
            (top, node) = (Bounds.Around(m_collider.Center, m_collider.Size), m_collider.Owner);
            return true;
        }

        if (m_filter == null || m_filter.Mesh == null) return false;
        (top, node) = (m_filter.Mesh.Bounds, m_filter.Owner);
        return true;
    }

    static bool ClipSlab(float from, float way, float half, ref float start, ref float end)
    {
        if (MathF.Abs(way) < Parallel) return MathF.Abs(from) <= half;
        float a = (-half - from) / way, b = (half - from) / way;
        start = MathF.Max(start, MathF.Min(a, b));
        end = MathF.Min(end, MathF.Max(a, b));
        return end >= start;
    }

    static bool MeetsEllipse(Vector2 from, Vector2 way, Vector2 half, float start, float end)
    {
        if (half.X <= 0 || half.Y <= 0) return false;
        (from, way) = (from / half, way / half);
        float a = way.LengthSquared(), b = Vector2.Dot(from, way), c = from.LengthSquared() - 1;
        if (a < 1e-9f) return c <= 0;
        float discriminant = b * b - a * c;
        if (discriminant < 0) return false;
        float root = MathF.Sqrt(discriminant);
        return MathF.Min(end, (root - b) / a) >= MathF.Max(start, (-b - root) / a);
    }
}

/// <summary>Stretches a model to another width and depth without touching its rim.</summary>
/// <param name="Native">Half the size of the model, along x and z.</param>
/// <param name="Half">Half the size that is wanted.</param>
/// <param name="Border">The width of the rim; without one everything stretches.</param>
readonly record struct NineSlice(Vector2 Native, Vector2 Half, Vector2 Border)
{
    /// <summary>The share of half a table that a rim can take at most.</summary>
    const float MaxBorderFraction = 0.9f;

    public Vector3 Map(Vector3 point) =>
        point with { X = Map(point.X, Native.X, Half.X, Border.X), Z = Map(point.Z, Native.Y, Half.Y, Border.Y) };

    public static bool RimFits(float size, float border) => border <= size / 2 * MaxBorderFraction;

    /// <summary>How much of its width the rim keeps.</summary>
    public static float RimScale(float half, float border) =>
        border <= 0 ? 1 : MathF.Min(border, half * MaxBorderFraction) / border;

    static float Map(float value, float native, float half, float border)
    {
        border = MathF.Min(border, half * MaxBorderFraction);
        if (border <= 0) return native > 0 ? value * half / native : value;
        float inner = native - border;
        if (value >= inner) return half - (native - value);
        if (value <= -inner) return value + native - half;
        return inner > 0 ? (half - border) * value / inner : value;
    }
}

/// <summary>
/// The vertices of a table's collider: rounded seen from above, with its upper edges cut off at 45 degrees. It is one solid
/// piece, so that toys find no seams to stumble over.
/// </summary>
public static class TableColliderBuilder
{
    const int Quadrants = 4;

    /// <param name="cornerRadius">Seen from above.</param>
    /// <param name="segments">1 cuts the corners straight, more make them rounder.</param>
    /// <param name="bevel">How far the top stops short of the sides.</param>
    public static Vector3[] Build(Vector3 center, Vector3 size, float cornerRadius, int segments, float bevel)
    {
        var half = size / 2;
        float least = MathF.Min(half.X, half.Z);
        bevel = Math.Clamp(bevel, 0, MathF.Min(half.Y, least / 2));
        float radius = Math.Clamp(cornerRadius, bevel, least);
        segments = Math.Max(segments, 1);

        var points = new List<Vector3>();
        AddRing(half, radius, 0, -half.Y);
        AddRing(half, radius, 0, half.Y - bevel);
        if (bevel > 0) AddRing(half, radius, bevel, half.Y);
        return [.. points];

        void AddRing(Vector3 half, float radius, float inset, float height)
        {
            for (int quadrant = 0; quadrant < Quadrants; quadrant++)
            {
                for (int i = 0; i <= segments; i++)
                {
                    var (sine, cosine) = MathF.SinCos(90f * i / segments * Angles.ToRadians);
                    float x = half.X - radius + (radius - inset) * cosine, z = half.Z - radius + (radius - inset) * sine;
                    points.Add(center + new Vector3((quadrant & 1) == 0 ? x : -x, height, (quadrant & 2) == 0 ? z : -z));
                }
            }
        }
    }
}

/// <summary>A further piece of a table's model, which follows its size: legs, the bed of a wagon, its wheels.</summary>
public sealed class TablePart
{
    [Authored] public MeshRenderer? Filter { get; set; }

    /// <summary>The piece as modelled for the table's native size.</summary>
    [Authored] public Mesh? Master { get; set; }

    /// <summary>Keeps its shape and only moves, as a wheel does. Others stretch like the top.</summary>
    [Authored] public bool Rigid { get; set; }

    /// <summary>The piece as it is shown.</summary>
    internal MeshCopy Copy { get; } = new();
}
