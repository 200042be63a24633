using System.Numerics;

namespace Foundation.Tweening;

/// <summary>A quadratic Bezier curve: from the first point to the last, bent towards the one between them.</summary>
public readonly record struct SimpleTweenPathData(Vector3 P0, Vector3 P1, Vector3 P2)
{
    /// <summary>The place at a time from 0 to 1.</summary>
    public Vector3 Evaluate(float t) => (1 - t) * (1 - t) * P0 + 2 * (1 - t) * t * P1 + t * t * P2;
}
