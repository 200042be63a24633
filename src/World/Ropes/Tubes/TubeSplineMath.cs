using System.Numerics;

namespace Core.Gameplay;

/// <summary>A Catmull-Rom spline in the Barry-Goldman form, and frames that follow it without twisting.</summary>
public static class TubeSplineMath
{
    /// <summary>Shorter vectors have no direction.</summary>
    public const float Tiny = 1e-6f;

    public const float TinySquared = Tiny * Tiny;

    /// <summary>One step beyond either end, the neighbour's mirror image.</summary>
    public static Vector3 PointAt(ReadOnlySpan<Vector3> points, int index) =>
        index < 0 ? 2 * points[0] - points[1] : index >= points.Length ? 2 * points[^1] - points[^2] : points[index];

    public static Vector3 DirectionOr(Vector3 vector, Vector3 fallback) =>
        vector.Length() is var length and >= Tiny ? vector / length : fallback;

    /// <summary>In radians, between the segments before and after a control point.</summary>
    public static float TurnAngleAt(ReadOnlySpan<Vector3> points, int index)
    {
        var (before, after) = (points[index] - PointAt(points, index - 1), PointAt(points, index + 1) - points[index]);
        if (before.Length() < Tiny || after.Length() < Tiny) return 0;
        return MathF.Acos(Math.Clamp(Vector3.Dot(Vector3.Normalize(before), Vector3.Normalize(after)), -1, 1));
    }

    /// <summary>The position and the derivative at a fraction of the span between two control points.</summary>
    public static (Vector3 Position, Vector3 Derivative) Evaluate(
        ReadOnlySpan<Vector3> points, int segment, float share, float alpha, float tension)
    {
        var (p0, p1, p2, p3) = (PointAt(points, segment - 1), points[segment], points[segment + 1], PointAt(points, segment + 2));
        float t1 = KnotDelta(p1 - p0, alpha), t2 = t1 + KnotDelta(p2 - p1, alpha), t3 = t2 + KnotDelta(p3 - p2, alpha);
        float t = float.Lerp(t1, t2, share);
        var a1 = Blend((p0, default), (p1, default), 0, t1, t);
        var a2 = Blend((p1, default), (p2, default), t1, t2, t);
        var a3 = Blend((p2, default), (p3, default), t2, t3, t);
        var (position, derivative) = Blend(Blend(a1, a2, 0, t2, t), Blend(a2, a3, t1, t3, t), t1, t2, t);
        return (position, derivative * (1 - tension));
    }

    /// <summary>Any direction perpendicular to the tangent.</summary>
    public static Vector3 InitialNormal(Vector3 tangent)
    {
        var size = Vector3.Abs(tangent);
        var axis = size.X <= size.Y && size.X <= size.Z ? Vector3.UnitX : size.Y <= size.Z ? Vector3.UnitY : Vector3.UnitZ;
        return DirectionOr(Vector3.Cross(tangent, axis), Vector3.UnitX);
    }

    /// <summary>The next ring's normal, by the method of double reflection.</summary>
    public static Vector3 PropagateFrame(in TubeRing previous, Vector3 center, Vector3 tangent)
    {
        var step = center - previous.Center;
        if (step.LengthSquared() < TinySquared) return previous.Normal;
        var normal = Mirror(previous.Normal, step);
        var miss = tangent - Mirror(previous.Tangent, step);
        if (miss.LengthSquared() >= TinySquared) normal = Mirror(normal, miss);
        return DirectionOr(normal - tangent * Vector3.Dot(normal, tangent), previous.Normal);
    }

    static float KnotDelta(Vector3 chord, float alpha) =>
        MathF.Max(MathF.Pow(MathF.Max(chord.LengthSquared(), TinySquared), alpha / 2), 1e-5f);

    static Vector3 Mirror(Vector3 vector, Vector3 across) =>
        vector - 2 * Vector3.Dot(across, vector) / across.LengthSquared() * across;

    /// <summary>Linear interpolation between two moving points over a knot interval, with the exact derivative.</summary>
    static (Vector3 Point, Vector3 Speed) Blend(
        (Vector3 Point, Vector3 Speed) a, (Vector3 Point, Vector3 Speed) b, float from, float to, float t)
    {
        float share = (t - from) / (to - from);
        return (Vector3.Lerp(a.Point, b.Point, share), (b.Point - a.Point) / (to - from) + Vector3.Lerp(a.Speed, b.Speed, share));
    }
}
