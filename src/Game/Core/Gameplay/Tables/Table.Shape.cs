using System.Numerics;
using Engine.Drawing;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Brings model and collider to the table's size.</summary>
public partial class Table
{
    readonly MeshCopy m_top = new();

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

    ConvexCollider? m_edgeCollider;
    Vector4 m_edgeColliderKey;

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
}
