using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>An extruded flat shape that faces the viewer, with rounded edges: stars, hearts, magnets, signs.</summary>
[ContentName("Plate")]
public sealed class PlatePart : MeshPart
{
    const int BevelSteps = 4, CornerSteps = 7;

    /// <summary>Corners between faces that meet more sharply than this are seen as edges.</summary>
    const float SmoothBend = 0.75f;

    /// <summary>The figure's corners in order, either way round: x, y, and the radius by which the corner is rounded.</summary>
    [Authored] public Vector3[] Outline { get; set; } = [];

    [Authored] public float Thickness { get; set; } = 0.2f;

    /// <summary>The radius of the edges round both faces.</summary>
    [Authored] public float Edge { get; set; } = 0.03f;

    protected override void Build(MeshBuilder mesh)
    {
        var outline = RoundOutline(mesh.Pieces(CornerSteps, least: 1));
        float edge = MathF.Min(Edge, Thickness / 2), half = Thickness / 2;
        AddRim(mesh, outline, edge, half);
        AddFace(mesh, outline, edge, -half);
        AddFace(mesh, outline, edge, half);
    }

    /// <summary>Counterclockwise, so that the outside lies to the right.</summary>
    List<Vector2> RoundOutline(int cornerSteps)
    {
        var corners = (Vector3[])Outline.Clone();
        float area = 0;
        for (int i = 0; i < corners.Length; i++)
        {
            var (a, b) = (corners[i], corners[(i + 1) % corners.Length]);
            area += a.X * b.Y - b.X * a.Y;
        }

        if (area < 0) Array.Reverse(corners);

        // The faces lie within the rounded edges, so a corner must be at least as round to be left there.
        for (int i = 0; i < corners.Length; i++)
        {
            if (corners[i].Z > 0) corners[i].Z = MathF.Max(corners[i].Z, Edge * 1.01f);
        }

        // Begun and ended in the middle of a side, the line has no loose corner.
        var start = (corners[^1] + corners[0]) / 2;
        start.Z = 0;
        var points = new List<Vector2>();
        foreach (var point in Profile.Round([start, .. corners, start], cornerSteps))
        {
            if (points.Count == 0 || Vector2.DistanceSquared(points[^1], point.Position) > 1e-8f) points.Add(point.Position);
        }

        points.RemoveAt(points.Count - 1);
        return points;
    }

    static void AddRim(MeshBuilder mesh, List<Vector2> outline, float edge, float half)
    {
        int steps = mesh.Pieces(BevelSteps, least: 1);
        for (int i = 0; i < outline.Count; i++)
        {
            var (before, a, b, after) = (
                outline[(i + outline.Count - 1) % outline.Count], outline[i],
                outline[(i + 1) % outline.Count], outline[(i + 2) % outline.Count]);
            var (left, own, right) = (Outward(before, a), Outward(a, b), Outward(b, after));
            int first = mesh.VertexCount;
            AddColumn(
                mesh, a, Mitre(left, own),
                Vector2.Dot(left, own) > SmoothBend ? Vector2.Normalize(left + own) : own, edge, half, steps);
            AddColumn(
                mesh, b, Mitre(own, right),
                Vector2.Dot(own, right) > SmoothBend ? Vector2.Normalize(own + right) : own, edge, half, steps);
            mesh.Grid(first, (steps + 1) * 2, 2);
        }
    }

    /// <summary>From one face to the other, over both rounded edges.</summary>
    static void AddColumn(MeshBuilder mesh, Vector2 point, Vector2 mitre, Vector2 normal, float edge, float half, int steps)
    {
        for (int step = 0; step <= steps * 2 + 1; step++)
        {
            int side = step <= steps ? -1 : 1;
            int turn = step <= steps ? steps - step : step - steps - 1;
            var (sin, cos) = MathF.SinCos(turn * MathF.PI / 2 / steps);
            var position = new Vector3(point - mitre * (edge * (1 - cos)), side * (half - edge * (1 - sin)));
            mesh.Add(position, new Vector3(normal * cos, side * sin), point);
        }
    }

    static void AddFace(MeshBuilder mesh, List<Vector2> outline, float edge, float z)
    {
        var inner = new List<Vector2>();
        for (int i = 0; i < outline.Count; i++)
        {
            var (before, point, after) = (
                outline[(i + outline.Count - 1) % outline.Count], outline[i], outline[(i + 1) % outline.Count]);
            var corner = point - Mitre(Outward(before, point), Outward(point, after)) * edge;

            // Rounded corners shrink to almost nothing here.
            if (inner.Count == 0 || Vector2.DistanceSquared(inner[^1], corner) > 1e-6f) inner.Add(corner);
        }

        int first = mesh.VertexCount;
        foreach (var point in inner) mesh.Add(new Vector3(point, z), new Vector3(0, 0, MathF.Sign(z)), point);
        foreach (var (a, b, c) in Triangulation.Of([.. inner])) mesh.Triangle(first + a, first + b, first + c);
    }

    static Vector2 Outward(Vector2 from, Vector2 to)
    {
        var way = Vector2.Normalize(to - from);
        return new Vector2(way.Y, -way.X);
    }

    /// <summary>How far a corner moves when both of its sides move by one; held back at very sharp ones.</summary>
    static Vector2 Mitre(Vector2 from, Vector2 to)
    {
        var middle = from + to;
        return middle * (2 / MathF.Max(middle.LengthSquared(), 0.5f));
    }
}
