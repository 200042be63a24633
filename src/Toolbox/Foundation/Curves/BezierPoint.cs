using System.Numerics;

namespace Foundation.Curves;

/// <summary>A point of a <see cref="BezierCurve"/>, with its in and out tangents relative to the point.</summary>
public struct BezierPoint
{
    [Authored] public Vector3 Position;
    [Authored] public Vector3 InTangent;
    [Authored] public Vector3 OutTangent;
}
