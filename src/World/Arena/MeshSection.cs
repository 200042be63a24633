using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Finds where meshes intersect a horizontal plane: the waterline of a hull, or the feet of a table.</summary>
sealed class MeshSection
{
    /// <summary>Points that lie further apart belong to different legs.</summary>
    const float LegGap = 0.6f;

    readonly Dictionary<Mesh, (int Count, (int A, int B)[] Edges)> m_edges = [];
    readonly List<Vector3> m_points = [];
    readonly List<Bounds> m_legs = [];

    /// <summary>The points, in the world, at which edges cross the height. The list is reused by the next call.</summary>
    public List<Vector3> Cut(List<MeshRenderer> bodies, float height)
    {
        m_points.Clear();
        foreach (var body in bodies)
        {
            if (body == null || !body.Owner.IsActive || body.Mesh == null) continue;
            if (body.Bounds.Min.Y > height || body.Bounds.Max.Y < height) continue;
            var vertices = body.Mesh.Positions.Items;
            var toWorld = body.Owner.LocalToWorld;
            foreach (var (first, second) in EdgesOf(body.Mesh))
            {
                Vector3 a = Vector3.Transform(vertices[first], toWorld), b = Vector3.Transform(vertices[second], toWorld);
                float u = a.Y - height, w = b.Y - height;
                if (u * w <= 0 && !Mathx.Approximately(u, w)) m_points.Add(Vector3.Lerp(a, b, Math.Clamp(u / (u - w), 0, 1)));
            }
        }

        return m_points;
    }

    /// <summary>One circle for a pole, and one for each leg of a frame.</summary>
    public void FindFeet(List<MeshRenderer> bodies, SceneObject pole, float height, List<Foot> into)
    {
        into.Clear();
        m_legs.Clear();
        foreach (var point in Cut(bodies, height))
        {
            var leg = new Bounds(point, point);
            for (int i = m_legs.Count - 1; i >= 0; i--)
            {
                if (!m_legs[i].Grow(LegGap).Contains(point)) continue;
                leg = leg.Union(m_legs[i]);
                m_legs.RemoveAt(i);
            }

            m_legs.Add(leg);
        }

        foreach (var leg in m_legs)
        {
            float radius = 0;
            foreach (var point in m_points)
            {
                if (leg.Contains(point)) radius = MathF.Max(radius, ArenaSpace.FlatDistance(point, leg.Center));
            }

            if (radius > 0) into.Add(new Foot(pole.ToLocal(leg.Center) with { Y = 0 }, radius));
        }
    }

    /// <summary>Each edge once, though two triangles share it.</summary>
    (int A, int B)[] EdgesOf(Mesh mesh)
    {
        var indices = mesh.Indices;
        if (m_edges.TryGetValue(mesh, out var known) && known.Count == indices.Length) return known.Edges;
        var edges = new HashSet<(int, int)>(indices.Length / 2);
        for (int i = 0; i < indices.Length; i++)
        {
            int a = indices[i], b = indices[i % 3 == 2 ? i - 2 : i + 1];
            if (a != b) edges.Add((Math.Min(a, b), Math.Max(a, b)));
        }

        return (m_edges[mesh] = (indices.Length, [.. edges])).Edges;
    }

    /// <param name="LocalCenter">In the space of the pole.</param>
    /// <param name="Radius">In the world.</param>
    public readonly record struct Foot(Vector3 LocalCenter, float Radius);
}
