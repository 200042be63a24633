using System.Numerics;

namespace Foundation.Curves;

public static class BezierUtility
{
    /// <summary>Lengths are measured along so many straight steps a segment.</summary>
    const int Resolution = 50;

    public static Vector3 Evaluate(Vector3 a, Vector3 b, Vector3 c, Vector3 d, float t)
    {
        float s = 1 - t;
        return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
    }

    /// <summary>The point between two control points; the speed along it follows the tangents.</summary>
    public static Vector3 Evaluate(in BezierPoint a, in BezierPoint b, float t) =>
        Evaluate(a.Position, a.Position + a.OutTangent, b.Position + b.InTangent, b.Position, t);

    /// <summary>The place after a share of the curve's whole length, in the space of the curve.</summary>
    public static Vector3 Evaluate(BezierCurve curve, float t)
    {
        var points = curve.Points;
        if (points.Count < 2) throw new InvalidOperationException("Curve must have at least 2 points");
        float left = GetCurveLength(curve) * Math.Clamp(t, 0, 1);
        for (int i = 1; i < points.Count - 1; i++)
        {
            float length = GetCurveLength(points[i - 1], points[i]);
            if (left <= length) return EvaluateAt(points[i - 1], points[i], left);
            left -= length;
        }
        return EvaluateAt(points[^2], points[^1], left);
    }

    /// <summary>The direction of the curve between two points.</summary>
    public static Vector3 GetTangent(in BezierPoint a, in BezierPoint b, float t)
    {
        const float step = 0.001f;
        var way = Evaluate(a, b, t + step) - Evaluate(a, b, t - step);
        return way == Vector3.Zero
            ? throw new InvalidOperationException($"Tangent is zero: {t} {a.Position} {b.Position}")
            : Vector3.Normalize(way);
    }

    public static float GetCurveLength(BezierCurve curve, int resolution = Resolution)
    {
        float length = 0;
        for (int i = 1; i < curve.Points.Count; i++) length += GetCurveLength(curve.Points[i - 1], curve.Points[i], resolution);
        return length;
    }

    public static float GetCurveLength(in BezierPoint a, in BezierPoint b, int resolution = Resolution)
    {
        float length = 0;
        var from = a.Position;
        for (int i = 1; i <= resolution; i++)
        {
            var to = Evaluate(a, b, i / (float)resolution);
            length += Vector3.Distance(from, to);
            from = to;
        }
        return length;
    }

    /// <summary>The t of <see cref="Evaluate(in BezierPoint, in BezierPoint, float)"/> at a share of the length.</summary>
    public static float RemapT(in BezierPoint a, in BezierPoint b, float t) => RemapDistance(a, b, GetCurveLength(a, b) * t);

    /// <summary>The point at a distance along the curve from a to b.</summary>
    static Vector3 EvaluateAt(in BezierPoint a, in BezierPoint b, float distance) =>
        Evaluate(a, b, RemapDistance(a, b, distance));

    static float RemapDistance(in BezierPoint a, in BezierPoint b, float distance)
    {
        var from = a.Position;
        for (int i = 1; i <= Resolution; i++)
        {
            var to = Evaluate(a, b, i / (float)Resolution);
            float step = Vector3.Distance(from, to);
            if (distance <= step && step > 0) return (i - 1 + distance / step) / Resolution;
            distance -= step;
            from = to;
        }
        return 1;
    }
}
