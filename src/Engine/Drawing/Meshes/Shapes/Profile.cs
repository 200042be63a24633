using System.Numerics;

namespace Engine.Drawing;

/// <summary>Converts a polyline with rounded corners into points with normals.</summary>
static class Profile
{
    /// <summary>Bends gentler than this are shaded as one surface.</summary>
    const float SmoothBend = 0.8f;

    /// <summary>Each point holds x, y and the radius of its corner. The outside lies to the right of the way.</summary>
    /// <param name="steps">How many straight pieces stand for a quarter of a circle.</param>
    public static List<Point> Round(ReadOnlySpan<Vector3> corners, int steps = 4)
    {
        var points = new List<Point>();
        for (int i = 0; i < corners.Length; i++)
        {
            var corner = XY(corners[i]);
            var before = i > 0 ? Direction(XY(corners[i - 1]), corner) : default;
            var after = i < corners.Length - 1 ? Direction(corner, XY(corners[i + 1])) : before;
            if (i == 0) before = after;
            AddCorner(points, corner, before, after, Limit(corners, i), steps);
        }

        return points;
    }

    /// <summary>Leaves out the corners that change the line least, such as ribs and rims.</summary>
    public static Vector3[] Simplify(ReadOnlySpan<Vector3> corners)
    {
        const float LeastShare = 0.07f;
        List<Vector3> kept = [.. corners];
        if (kept.Count <= 4) return [.. kept];
        float least = LeastShare * MathF.Min(2 * kept.Max(c => c.X), kept.Max(c => c.Y) - kept.Min(c => c.Y));
        while (kept.Count > 4 && Enumerable.Range(1, kept.Count - 2).MinBy(Bulge) is var i && Bulge(i) < least) kept.RemoveAt(i);
        return [.. kept];

        float Bulge(int i) => MathF.Abs(Cross(Direction(XY(kept[i - 1]), XY(kept[i + 1])), XY(kept[i] - kept[i - 1])));
    }

    static void AddCorner(List<Point> points, Vector2 corner, Vector2 before, Vector2 after, float radius, int stepsAQuarter)
    {
        var (from, to) = (Outward(before), Outward(after));
        float bend = Vector2.Dot(from, to);
        if (bend > 0.9999f || radius <= 0)
        {
            if (bend > SmoothBend) points.Add(new Point(corner, default, 0, Vector2.Normalize(from + to)));
            else points.AddRange([new Point(corner, default, 0, from), new Point(corner, default, 0, to)]);
            return;
        }

        // The circle touches both lines; its middle lies inside of the corner, or outside where the line bends that way.
        float turn = MathF.Acos(Math.Clamp(bend, -1, 1));
        float side = Cross(before, after) > 0 ? 1 : -1;
        var middle = -Vector2.Normalize(from + to) * (side / MathF.Cos(turn / 2));
        int steps = (int)MathF.Ceiling(turn / (MathF.PI / 2) * stepsAQuarter - 0.01f);
        for (int step = 0; step <= steps; step++)
        {
            var (sin, cos) = MathF.SinCos(turn * step / steps * side);
            var normal = new Vector2(from.X * cos - from.Y * sin, from.X * sin + from.Y * cos);
            points.Add(new Point(corner, middle + normal * side, radius, normal));
        }
    }

    /// <summary>A corner may use up to half of the lines that meet there, or all of one that ends without rounding.</summary>
    static float Limit(ReadOnlySpan<Vector3> corners, int i)
    {
        if (i == 0 || i == corners.Length - 1) return 0;
        var (before, corner, after) = (corners[i - 1], corners[i], corners[i + 1]);
        float room = MathF.Min(
            Vector2.Distance(XY(before), XY(corner)) * Share(corner.Z, before.Z),
            Vector2.Distance(XY(corner), XY(after)) * Share(corner.Z, after.Z));
        float bend = Vector2.Dot(Direction(XY(before), XY(corner)), Direction(XY(corner), XY(after)));
        float needed = MathF.Tan(MathF.Acos(Math.Clamp(bend, -1, 1)) / 2);
        return needed > 0 ? MathF.Min(corner.Z, room / needed) : corner.Z;

        static float Share(float own, float other) => other > 0 ? own / (own + other) : 1;
    }

    static Vector2 XY(Vector3 v) => new(v.X, v.Y);

    static Vector2 Direction(Vector2 from, Vector2 to) => from == to ? Vector2.UnitY : Vector2.Normalize(to - from);

    static Vector2 Outward(Vector2 direction) => new(direction.Y, -direction.X);

    static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>A point of the rounded line, relative to the sharp corner that it belongs to.</summary>
    public readonly record struct Point(Vector2 Corner, Vector2 Inset, float Radius, Vector2 Normal)
    {
        public Vector2 Position => Corner + Inset * Radius;
    }
}
