/*
 * Builds a tube mesh along a rope's nodes and moves its vertices as the rope moves. SetupRopeMesh
 * sizes the buffers, makes the triangles and runs the first UpdateMeshVertices; later updates
 * reuse the buffers and triangles. It therefore has to run again when the number of nodes changes.
 * The vertices are stored ring after ring, one ring for each node, followed by the centres of the
 * two end caps.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace AdvancedRope;

/// <summary>Draws a rope as a tube with closed ends.</summary>
public sealed class RopeMesh(
    VerletRopeGenerator verletRopeGenerator, MeshRenderer meshFilter, int radialSegments, float textureTiling)
{
    /// <summary>The vertices of a ring of radius 1. The first is repeated for the texture seam.</summary>
    readonly Vector3[] m_ring = MakeRing(radialSegments);

    Mesh? m_mesh;

    /// <summary>The rope's radius when the mesh was built.</summary>
    float m_radius;

    int CornersPerRing => radialSegments + 1;

    /// <summary>Makes the tube for the present number of points.</summary>
    public void SetupRopeMesh()
    {
        if (m_mesh != null) m_mesh.Destroy();
        m_mesh = new Mesh("ProceduralRope");
        // Kept until the next setup, so a later change of RopeRadius doesn't show before then.
        m_radius = verletRopeGenerator.RopeRadius;
        // With 8 segments, 3 nodes need 3 * 9 + 2 = 29 vertices.
        int count = verletRopeGenerator.Nodes.Count, corners = count * CornersPerRing + 2;
        m_mesh.Positions.Resize(corners);
        m_mesh.Normals.Resize(corners);
        m_mesh.Uv.Resize(corners);
        m_mesh.SetIndices(MakeTriangles(count));
        meshFilter.Mesh = m_mesh;
        UpdateMeshVertices();
    }

    public void UpdateMesh() => UpdateMeshVertices();

    /// <summary>Lays the rings round the rope's points.</summary>
    public void UpdateMeshVertices()
    {
        var nodes = verletRopeGenerator.Nodes;
        // A single node has no direction, and the texture step below would divide by zero.
        if (m_mesh == null || nodes.Count < 2) return;
        // Nodes are in world space, the mesh in that of the rope's owner.
        var toLocal = verletRopeGenerator.Owner.WorldToLocal;
        var corners = m_mesh.Positions.Edit(0, m_mesh.Positions.Count);
        var uv = m_mesh.Uv.Edit(0, m_mesh.Uv.Count);
        var frame = Quaternion.Identity;
        var before = Vector3.Zero;
        for (int i = 0; i < nodes.Count; i++)
        {
            var tangent = TangentAt(nodes, i);
            // Carried along from ring to ring, so that the tube doesn't twist.
            frame = i == 0 ? Angles.LookRotation(tangent, Vector3.UnitZ) : Angles.FromTo(before, tangent) * frame;
            before = tangent;
            // Runs from 0 to textureTiling: 5 nodes with a tiling of 4 get 0, 1, 2, 3 and 4.
            float along = textureTiling * i / (nodes.Count - 1);
            for (int j = 0; j < CornersPerRing; j++)
            {
                int corner = i * CornersPerRing + j;
                corners[corner] = Vector3.Transform(nodes[i].Position + Vector3.Transform(m_ring[j] * m_radius, frame), toLocal);
                uv[corner] = new Vector2((float)j / radialSegments, along);
            }
        }

        corners[^2] = Vector3.Transform(nodes[0].Position, toLocal);
        corners[^1] = Vector3.Transform(nodes[^1].Position, toLocal);
        uv[^2] = new Vector2(0.5f, 0);
        uv[^1] = new Vector2(0.5f, textureTiling);
        m_mesh.RecalculateNormals();
        m_mesh.RecalculateBounds();
    }

    public void ClearMesh()
    {
        if (meshFilter != null) meshFilter.Mesh = null;
        if (m_mesh != null) m_mesh.Destroy();
        // Makes UpdateMeshVertices do nothing until the next setup.
        m_mesh = null;
    }

    /// <summary>
    /// The ring lies flat in XY, so the frame has to turn Z to the rope's direction. 4 segments
    /// give 5 entries, at 0, 90, 180, 270 and 360 degrees.
    /// </summary>
    static Vector3[] MakeRing(int segments)
    {
        var ring = new Vector3[segments + 1];
        for (int i = 0; i <= segments; i++)
        {
            var (sine, cosine) = MathF.SinCos((float)i / segments * MathF.Tau);
            ring[i] = new Vector3(cosine, sine, 0);
        }

        return ring;
    }

    static Vector3 TangentAt(IReadOnlyList<RopeNode> nodes, int index)
    {
        // The last node has no successor and takes the direction of the segment before it.
        int from = Math.Min(index, nodes.Count - 2);
        var way = nodes[from + 1].Position - nodes[from].Position;
        return way.LengthSquared() > 1e-10f ? Vector3.Normalize(way) : Vector3.UnitY;
    }

    int[] MakeTriangles(int count)
    {
        if (count < 2) return [];
        // The exact size: (count - 1) * 6 indices per segment for the sides, and 6 more for the
        // two caps.
        var triangles = new List<int>(radialSegments * count * 6);
        for (int i = 0; i + 1 < count; i++)
        {
            for (int k = 1; k <= radialSegments; k++)
            {
                // With 8 segments, i = 0 and k = 1 give a = 1 and b = 9, hence the triangles 0, 1,
                // 9 and 9, 1, 10.
                int a = CornersPerRing * i + k, b = CornersPerRing * (i + 1) + k - 1;
                triangles.AddRange([a - 1, a, b, b, a, b + 1]);
            }
        }

        int start = count * CornersPerRing, last = start - CornersPerRing;
        // The caps are wound in opposite directions, so that they face away from each other.
        for (int k = 0; k < radialSegments; k++) triangles.AddRange([start, k + 1, k, start + 1, last + k, last + k + 1]);
        return [.. triangles];
    }
}
