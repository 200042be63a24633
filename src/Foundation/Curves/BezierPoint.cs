using System.Numerics;
using Engine.Objects;

namespace Foundation.Curves;

/// <summary>A point of a <see cref="BezierCurve"/>, with the way the curve comes in and goes out, seen from the point.</summary>
public struct BezierPoint
{
    [Authored] public Vector3 Position;
    [Authored] public Vector3 InTangent;
    [Authored] public Vector3 OutTangent;
}
