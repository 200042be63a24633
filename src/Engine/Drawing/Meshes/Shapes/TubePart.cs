/*
 * Sweeps a circle along a spline through the path's points and closes open ends with half balls.
 * Build walks the line in equal steps, placing one ring of vertices at each, and then joins the
 * rings with a grid. Positions are measured in steps: PointAt divides by Steps to find the stretch
 * of the path, and Point supplies neighbours beyond its ends.
 */
using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A round rod along a smooth line through points: rings, handles, stems, ropes.</summary>
[ContentName("Tube")]
public sealed class TubePart : MeshPart
{
    [Authored] public Vector3[] Path { get; set; } = [];

    [Authored] public float Radius { get; set; } = 0.1f;

    /// <summary>At the far end; the same as the radius if negative.</summary>
    [Authored] public float EndRadius { get; set; } = -1;

    /// <summary>The line returns to its first point.</summary>
    [Authored] public bool Closed { get; set; }

    /// <summary>Pieces between two points of the path.</summary>
    [Authored] public int Steps { get; set; } = 6;

    [Authored] public int Segments { get; set; } = 16;

    protected override void Build(MeshBuilder mesh)
    {
        // Four points with 6 steps make 18 pieces if open, 24 if closed; there is one ring more
        // than pieces.
        int count = (Closed ? Path.Length : Path.Length - 1) * Steps;
        float endRadius = EndRadius < 0 ? Radius : EndRadius;
        int first = mesh.VertexCount;
        var side = Vector3.Zero;
        for (int i = 0; i <= count; i++)
        {
            float along = i / (float)count;
            var forward = Vector3.Normalize(PointAt(i + 0.01f) - PointAt(i - 0.01f));

            // Carried on from ring to ring, so that the rod doesn't twist.
            side = Vector3.Normalize(Reject(i == 0 ? StartSide(forward) : side, forward));
            AddRing(mesh, PointAt(i), side, Vector3.Cross(forward, side), Radius + (endRadius - Radius) * along, along);
        }

        mesh.Grid(first, SegmentsIn(mesh) + 1, count + 1);
        if (Closed) return;
        AddEnd(mesh, 0, Radius);
        AddEnd(mesh, count, endRadius);
    }

    /// <summary>
    /// Rings and grids both take their width from here, so that their vertex counts agree.
    /// </summary>
    int SegmentsIn(MeshBuilder mesh) => mesh.Pieces(Segments, least: 5);

    void AddRing(MeshBuilder mesh, Vector3 middle, Vector3 side, Vector3 up, float radius, float along)
    {
        int segments = SegmentsIn(mesh);
        // The last vertex repeats the first one's place, so that the texture can end at 1 there.
        for (int i = 0; i <= segments; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / segments);
            var normal = side * cos + up * sin;
            mesh.Add(middle + normal * radius, normal, new Vector2(i / (float)segments, along));
        }
    }

    /// <summary>A half ball.</summary>
    void AddEnd(MeshBuilder mesh, int step, float radius)
    {
        const int Rows = 4;
        // Points out of the rod, so backwards along the path at its start.
        var forward = Vector3.Normalize(step == 0 ? PointAt(0) - PointAt(0.02f) : PointAt(step) - PointAt(step - 0.02f));
        var side = Vector3.Normalize(Reject(StartSide(forward), forward));
        var up = Vector3.Cross(forward, side);
        int first = mesh.VertexCount, segments = SegmentsIn(mesh);
        for (int row = 0; row <= Rows; row++)
        {
            // Row 0 is the rim with full width; the last row shrinks to the pole, one radius
            // further out.
            var (height, width) = MathF.SinCos(row * MathF.PI / 2 / Rows);
            for (int i = 0; i <= segments; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / segments);
                var normal = (side * cos + up * sin) * width + forward * height;
                mesh.Add(PointAt(step) + normal * radius, normal, new Vector2(i / (float)segments, step == 0 ? 0 : 1));
            }
        }

        mesh.Grid(first, segments + 1, Rows + 1);
    }

    /// <summary>A smooth line that passes through all points.</summary>
    Vector3 PointAt(float step)
    {
        float at = step / Steps;
        // At the end of an open path the last stretch is kept with t = 1: step 18 of the example
        // above gives i = 2, not 3.
        int i = Math.Clamp((int)MathF.Floor(at), Closed ? -1 : 0, Closed ? Path.Length : Path.Length - 2);
        float t = at - i;
        var (a, b, c, d) = (Point(i - 1), Point(i), Point(i + 1), Point(i + 2));
        // A Catmull-Rom spline: t = 0 gives b and t = 1 gives c, while a and d only shape the
        // bend.
        return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
    }

    Vector3 Point(int i)
    {
        // The second remainder is for negative numbers: of four points, -1 becomes 3.
        if (Closed) return Path[(i % Path.Length + Path.Length) % Path.Length];
        // Mirrors the neighbour through the end point, so an open path needs at least two points.
        if (i < 0) return 2 * Path[0] - Path[1];
        return i < Path.Length ? Path[i] : 2 * Path[^1] - Path[^2];
    }

    /// <summary>
    /// An axis nearly parallel to the rod would leave almost nothing after Reject to normalize.
    /// </summary>
    static Vector3 StartSide(Vector3 forward) => MathF.Abs(forward.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitX;

    static Vector3 Reject(Vector3 v, Vector3 from) => v - from * Vector3.Dot(v, from);
}
