/*
 * Samples a smooth centreline through control points into rings, sets their radii and has the
 * surface written into one reused Mesh. Build keeps a fixed order: a ring's share of the tube is
 * its arc over the last ring's, so all rings must exist before the radii are shaped, and the
 * normals depend on the final radii. A new radius curve shows only after the next Build.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Sweeps a circle along a spline through control points, with more rings where it bends. Its buffers only grow, so building
/// the tube anew in every frame allocates nothing.
/// </summary>
public sealed partial class TubeMeshGenerator : IDisposable
{
    readonly TubeMeshConfig m_config;
    readonly List<TubeRing> m_rings = new(16);

    /// <summary>Cosine and sine for each vertex of a ring; the last repeats the first, at the texture's seam.</summary>
    readonly Vector2[] m_ringTrig;

    /// <summary>Factors on the radius, evenly along the tube; empty for none.</summary>
    float[] m_radiusLut = [];

    public TubeMeshGenerator(TubeMeshConfig config)
    {
        m_config = config.Sanitized();
        m_ringTrig = new Vector2[Sides + 1];
        // The modulo gives the seam vertex exactly the first one's values; the sine of a full turn
        // would be off by rounding and could leave a hairline gap.
        for (int j = 0; j <= Sides; j++) (m_ringTrig[j].Y, m_ringTrig[j].X) = MathF.SinCos(MathF.Tau * (j % Sides) / Sides);
    }

    public Mesh Mesh { get; } = new("ProceduralTube");

    int Sides => m_config.RadialSegments;

    float Length => MathF.Max(m_rings[^1].Arc, TubeSplineMath.Tiny);

    /// <param name="curve">A factor on the radius, from 0 at the tube's start to 1 at its end.</param>
    public void SetRadiusCurve(Curve? curve, int resolution)
    {
        m_radiusLut = new float[curve == null || curve.Keys.IsEmpty ? 0 : Math.Clamp(resolution, 2, 256)];
        for (int i = 0; i < m_radiusLut.Length; i++) m_radiusLut[i] = curve!.Evaluate(i / (m_radiusLut.Length - 1f));
    }

    /// <returns>False, with the mesh empty, if the points span no tube.</returns>
    public bool Build(ReadOnlySpan<Vector3> points)
    {
        // An empty span or a single point fails here too, so the steps below can rely on at least
        // two points.
        if (m_config.Radius <= 0 || !HasLength(points))
        {
            Mesh.Clear();
            return false;
        }

        SampleCenterline(points);
        ShapeRadii();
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
        // With 2 to 10 samples, a turn of half ThetaMax gives 2 + 8 * 0.5 = 6, unless the length
        // asks for more; twice ThetaMax gives 18, which the clamp cuts to 10.
        int count = (int)MathF.Round(m_config.MinSamples + (m_config.MaxSamples - m_config.MinSamples) * need);
        return Math.Clamp(count, m_config.MinSamples, m_config.MaxSamples);
    }

    void SampleCenterline(ReadOnlySpan<Vector3> points)
    {
        m_rings.Clear();
        var tangent = TubeSplineMath.DirectionOr(points[^1] - points[0], Vector3.UnitY);
        for (int segment = 0; segment < points.Length - 1; segment++)
        {
            // Neighbouring segments share a point, so only the last segment writes its end. Two
            // segments of 4 samples give 4 + 5 = 9 rings.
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
        // Only the first ring picks a normal from its tangent alone; later ones derive it from the
        // ring before, since stitching joins equal vertex numbers and unrelated normals would
        // twist the faces.
        var (normal, arc) = m_rings.Count == 0
            ? (TubeSplineMath.InitialNormal(tangent), 0)
            : (TubeSplineMath.PropagateFrame(m_rings[^1], center, tangent),
                m_rings[^1].Arc + Vector3.Distance(m_rings[^1].Center, center));
        m_rings.Add(new TubeRing(center, tangent, normal, arc, m_config.Radius));
    }

    void ShapeRadii()
    {
        // Rings are structs, so their radii are changed in place through a span; the list's
        // indexer would hand out copies.
        var rings = CollectionsMarshal.AsSpan(m_rings);
        for (int i = 0; i < rings.Length; i++)
        {
            rings[i].Radius *= RadiusFactor(rings[i].Arc / Length);
            if (i == 0 || i == rings.Length - 1) continue;
            // 0 on a straight run, 0.5 if the neighbours' tangents are at right angles, 1 if they
            // are opposed. With a shrink of 0.4, a right angle leaves 0.8 of the radius.
            float bend = (1 - Math.Clamp(Vector3.Dot(rings[i - 1].Tangent, rings[i + 1].Tangent), -1, 1)) / 2;
            rings[i].Radius *= 1 - m_config.CurvatureRadiusShrink * bend;
        }
    }

    float RadiusFactor(float share)
    {
        if (m_radiusLut.Length == 0) return 1;
        // With 5 entries a share of 0.6 gives place 2.4, which is 0.4 of the way from entry 2 to
        // entry 3. At share 1 the index is already the last, hence the Min.
        float place = Math.Clamp(share, 0, 1) * (m_radiusLut.Length - 1);
        int index = (int)place;
        return float.Lerp(m_radiusLut[index], m_radiusLut[Math.Min(index + 1, m_radiusLut.Length - 1)], place - index);
    }
}
