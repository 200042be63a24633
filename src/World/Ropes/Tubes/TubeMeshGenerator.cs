using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Sweeps a circle along a spline through control points, with more rings where it bends. Its buffers only grow, so building
/// the tube anew in every frame allocates nothing.
/// </summary>
public sealed class TubeMeshGenerator : IDisposable
{
    readonly TubeMeshConfig m_config;
    readonly List<TubeRing> m_rings = new(16);

    /// <summary>Cosine and sine for each vertex of a ring; the last repeats the first, at the texture's seam.</summary>
    readonly Vector2[] m_ringTrig;

    /// <summary>Factors on the radius, evenly along the tube; empty for none.</summary>
    float[] m_radiusLut = [];

    readonly List<Vector3> m_positions = [];
    readonly List<Vector3> m_normals = [];
    readonly List<Vector4> m_tangents = [];
    readonly List<Vector2> m_uvs = [];
    readonly List<int> m_indices = [];

    public TubeMeshGenerator(TubeMeshConfig config)
    {
        m_config = config.Sanitized();
        m_ringTrig = new Vector2[Sides + 1];
        for (int j = 0; j <= Sides; j++) (m_ringTrig[j].Y, m_ringTrig[j].X) = MathF.SinCos(MathF.Tau * (j % Sides) / Sides);
    }

    public Mesh Mesh { get; } = new("ProceduralTube");

    int Sides => m_config.RadialSegments;

    float Length => MathF.Max(m_rings[^1].Arc, TubeSplineMath.Tiny);

    /// <summary>Vertices in a ring.</summary>
    int Stride => Sides + 1;

    /// <param name="curve">A factor on the radius, from 0 at the tube's start to 1 at its end.</param>
    public void SetRadiusCurve(Curve? curve, int resolution)
    {
        m_radiusLut = new float[curve == null || curve.Keys.IsEmpty ? 0 : Math.Clamp(resolution, 2, 256)];
        for (int i = 0; i < m_radiusLut.Length; i++) m_radiusLut[i] = curve!.Evaluate(i / (m_radiusLut.Length - 1f));
    }

    /// <param name="thickness">A factor on the radius.</param>
    /// <returns>False, with the mesh empty, if the points span no tube.</returns>
    public bool Build(ReadOnlySpan<Vector3> points, float thickness = 1)
    {
        if (m_config.Radius <= 0 || !HasLength(points))
        {
            Mesh.Clear();
            return false;
        }

        SampleCenterline(points);
        ShapeRadii(thickness);
        FillMesh();
        return true;
    }

    public void Dispose() => Mesh.Destroy();

    static bool HasLength(ReadOnlySpan<Vector3> points)
    {
        for (int i = 1; i < points.Length; i++)
        {
            if (Vector3.DistanceSquared(points[i - 1], points[i]) > TubeSplineMath.TinySquared) return true;
        }

        return false;
    }

    int SampleCount(ReadOnlySpan<Vector3> points, int segment)
    {
        float turn = float.MaxNumber(TubeSplineMath.TurnAngleAt(points, segment), TubeSplineMath.TurnAngleAt(points, segment + 1));
        float length = Vector3.Distance(points[segment], points[segment + 1]);
        float forLength = m_config.LengthScale * MathF.Min(length / m_config.LengthPerSample, 1);
        float need = float.MaxNumber(turn / m_config.ThetaMax, forLength);
        int count = (int)MathF.Round(m_config.MinSamples + (m_config.MaxSamples - m_config.MinSamples) * need);
        return Math.Clamp(count, m_config.MinSamples, m_config.MaxSamples);
    }

    void SampleCenterline(ReadOnlySpan<Vector3> points)
    {
        m_rings.Clear();
        var tangent = TubeSplineMath.DirectionOr(points[^1] - points[0], Vector3.UnitY);
        for (int segment = 0; segment < points.Length - 1; segment++)
        {
            int count = SampleCount(points, segment), last = segment == points.Length - 2 ? count : count - 1;
            for (int i = 0; i <= last; i++)
            {
                var (center, derivative) =
                    TubeSplineMath.Evaluate(points, segment, (float)i / count, m_config.CatmullRomAlpha, m_config.Tension);
                tangent = TubeSplineMath.DirectionOr(derivative, tangent);
                AddRing(center, tangent);
            }
        }
    }

    void AddRing(Vector3 center, Vector3 tangent)
    {
        var (normal, arc) = m_rings.Count == 0
            ? (TubeSplineMath.InitialNormal(tangent), 0)
            : (TubeSplineMath.PropagateFrame(m_rings[^1], center, tangent),
                m_rings[^1].Arc + Vector3.Distance(m_rings[^1].Center, center));
        m_rings.Add(new TubeRing(center, tangent, normal, arc, m_config.Radius));
    }

    void ShapeRadii(float thickness)
    {
        var rings = CollectionsMarshal.AsSpan(m_rings);
        for (int i = 0; i < rings.Length; i++)
        {
            rings[i].Radius *= thickness * RadiusFactor(rings[i].Arc / Length);
            if (i == 0 || i == rings.Length - 1) continue;
            float bend = (1 - Math.Clamp(Vector3.Dot(rings[i - 1].Tangent, rings[i + 1].Tangent), -1, 1)) / 2;
            rings[i].Radius *= 1 - m_config.CurvatureRadiusShrink * bend;
        }
    }

    float RadiusFactor(float share)
    {
        if (m_radiusLut.Length == 0) return 1;
        float place = Math.Clamp(share, 0, 1) * (m_radiusLut.Length - 1);
        int index = (int)place;
        return float.Lerp(m_radiusLut[index], m_radiusLut[Math.Min(index + 1, m_radiusLut.Length - 1)], place - index);
    }

    /// <summary>The body, then the cap at the start, then that at the end.</summary>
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
        for (int j = 0; j <= Sides; j++)
        {
            var outwards = ring.Outwards(m_ringTrig[j]);
            var normal = TubeSplineMath.DirectionOr(outwards - slope * ring.Tangent, outwards);
            var uv = new Vector2(j * m_config.UTiling / Sides, v);
            AddVertex(ring.Center + ring.Radius * outwards, normal, ring.Around(m_ringTrig[j]), uv);
        }

        if (index > 0) Stitch((index - 1) * Stride, index * Stride, side: 1);
    }

    /// <summary>How fast the radius grows along the tube, which tilts the normals.</summary>
    float SlopeAt(int index)
    {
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
        for (int j = 0; j < Sides; j++)
        {
            AddVertex(ring.Center + ring.Radius * ring.Outwards(m_ringTrig[j]), axis, ring.Normal, half + half * m_ringTrig[j]);
            AddTriangle(middle, middle + 1 + j, middle + 1 + (j + 1) % Sides, side);
        }
    }

    /// <param name="inner">The first vertex of the body's ring that it closes.</param>
    void WriteRoundCap(in TubeRing ring, int inner, int side)
    {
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

    void AddTriangle(int a, int b, int c, int side) => m_indices.AddRange(a, side > 0 ? b : c, side > 0 ? c : b);

    void AddVertex(Vector3 position, Vector3 normal, Vector3 tangent, Vector2 uv)
    {
        m_positions.Add(position);
        m_normals.Add(normal);
        m_tangents.Add(new Vector4(tangent, 1));
        m_uvs.Add(uv);
    }
}

/// <summary>How the ends of a tube are closed.</summary>
public enum TubeCapMode
{
    None,
    Flat,
    Round,
}

/// <summary>A cross-section of a tube.</summary>
/// <param name="Arc">The length of the tube up to here.</param>
public record struct TubeRing(Vector3 Center, Vector3 Tangent, Vector3 Normal, float Arc, float Radius)
{
    /// <summary>From the centre towards the surface, at an angle given as cosine and sine.</summary>
    public readonly Vector3 Outwards(Vector2 angle) => Normal * angle.X + Vector3.Cross(Tangent, Normal) * angle.Y;

    /// <summary>Along the circle there.</summary>
    public readonly Vector3 Around(Vector2 angle) => Outwards(new Vector2(-angle.Y, angle.X));
}
