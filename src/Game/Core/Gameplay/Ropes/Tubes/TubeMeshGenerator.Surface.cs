/*
 * Turns the finished rings into vertices and triangles and uploads them to the mesh. Four vertex
 * lists grow in step, so a vertex's number is its place in the order of writing. FillMesh writes
 * the body rings first, which puts ring i at i * Stride; the stitching and the round caps count on
 * that. The rings' radii and arcs must be final by then.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Core.Gameplay;

/// <summary>From rings to vertices and triangles: the body, then the cap at the start, then that at the end.</summary>
public sealed partial class TubeMeshGenerator
{
    readonly List<Vector3> m_positions = [];
    readonly List<Vector3> m_normals = [];
    readonly List<Vector4> m_tangents = [];
    readonly List<Vector2> m_uvs = [];
    readonly List<int> m_indices = [];

    /// <summary>Vertices in a ring.</summary>
    int Stride => Sides + 1;

    void FillMesh()
    {
        m_positions.Clear();
        m_normals.Clear();
        m_tangents.Clear();
        m_uvs.Clear();
        m_indices.Clear();
        for (int i = 0; i < m_rings.Count; i++) WriteBodyRing(i);
        WriteCap(0, -1);
        WriteCap(m_rings.Count - 1, 1);
        Mesh.Positions.Set(CollectionsMarshal.AsSpan(m_positions));
        Mesh.Normals.Set(CollectionsMarshal.AsSpan(m_normals));
        Mesh.Tangents.Set(CollectionsMarshal.AsSpan(m_tangents));
        Mesh.Uv.Set(CollectionsMarshal.AsSpan(m_uvs));
        Mesh.SetIndices(CollectionsMarshal.AsSpan(m_indices));
        Mesh.RecalculateBounds();
    }

    void WriteBodyRing(int index)
    {
        var ring = m_rings[index];
        float slope = SlopeAt(index), v = ring.Arc / Length * m_config.VTiling;
        // Runs to Sides inclusive: the last vertex sits on the first but has u = UTiling instead
        // of 0, so the texture doesn't run backwards across the last face.
        for (int j = 0; j <= Sides; j++)
        {
            var outwards = ring.Outwards(m_ringTrig[j]);
            // Where the radius grows by 1 over 2 units of arc, the slope is 0.5 and the normal
            // leans back towards the start by half its outward part.
            var normal = TubeSplineMath.DirectionOr(outwards - slope * ring.Tangent, outwards);
            var uv = new Vector2(j * m_config.UTiling / Sides, v);
            AddVertex(ring.Center + ring.Radius * outwards, normal, ring.Around(m_ringTrig[j]), uv);
        }

        if (index > 0) Stitch((index - 1) * Stride, index * Stride, side: 1);
    }

    /// <summary>How fast the radius grows along the tube, which tilts the normals.</summary>
    float SlopeAt(int index)
    {
        // The ends count as level, so their normals point straight out, as a round cap's would at
        // its base.
        if (index == 0 || index == m_rings.Count - 1) return 0;
        var (before, after) = (m_rings[index - 1], m_rings[index + 1]);
        return after.Arc - before.Arc > TubeSplineMath.Tiny ? (after.Radius - before.Radius) / (after.Arc - before.Arc) : 0;
    }

    /// <param name="side">-1 at the start, which faces against the tangent; 1 at the end.</param>
    void WriteCap(int ringIndex, int side)
    {
        if (m_config.CapMode == TubeCapMode.Flat) WriteFlatCap(m_rings[ringIndex], side);
        else if (m_config.CapMode == TubeCapMode.Round) WriteRoundCap(m_rings[ringIndex], ringIndex * Stride, side);
    }

    void WriteFlatCap(in TubeRing ring, int side)
    {
        int middle = m_positions.Count;
        var (axis, half) = (ring.Tangent * side, new Vector2(0.5f));
        AddVertex(ring.Center, axis, ring.Normal, half);
        // The rim is written anew because its normals must follow the axis. It has no seam vertex,
        // so with 8 sides the last triangle wraps from middle + 8 to middle + 1.
        for (int j = 0; j < Sides; j++)
        {
            AddVertex(ring.Center + ring.Radius * ring.Outwards(m_ringTrig[j]), axis, ring.Normal, half + half * m_ringTrig[j]);
            AddTriangle(middle, middle + 1 + j, middle + 1 + (j + 1) % Sides, side);
        }
    }

    /// <param name="inner">The first vertex of the body's ring that it closes.</param>
    void WriteRoundCap(in TubeRing ring, int inner, int side)
    {
        // Starts at 1 because the body's own ring serves as the base. With 3 cap rings the angles
        // are 30, 60 and 90 degrees, and at 90 the ring shrinks to the pole.
        for (int q = 1; q <= m_config.CapRings; q++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI / 2 * q / m_config.CapRings);
            int outer = m_positions.Count;
            for (int j = 0; j <= Sides; j++)
            {
                var normal = ring.Tangent * side * sin + ring.Outwards(m_ringTrig[j]) * cos;
                AddVertex(ring.Center + ring.Radius * normal, normal, ring.Around(m_ringTrig[j]), new((float)j / Sides, sin));
            }

            Stitch(inner, outer, side);
            inner = outer;
        }
    }

    /// <summary>Joins two rings, each given by its first vertex.</summary>
    void Stitch(int inner, int outer, int side)
    {
        for (int j = 0; j < Sides; j++)
        {
            AddTriangle(inner + j, inner + j + 1, outer + j, side);
            AddTriangle(inner + j + 1, outer + j + 1, outer + j, side);
        }
    }

    /// <summary>
    /// A cap at the start is built against the tangent, which mirrors its triangles; swapping b and
    /// c turns them back, so that their right-hand normals point out of the tube.
    /// </summary>
    void AddTriangle(int a, int b, int c, int side) => m_indices.AddRange(a, side > 0 ? b : c, side > 0 ? c : b);

    void AddVertex(Vector3 position, Vector3 normal, Vector3 tangent, Vector2 uv)
    {
        m_positions.Add(position);
        m_normals.Add(normal);
        m_tangents.Add(new Vector4(tangent, 1));
        m_uvs.Add(uv);
    }
}
