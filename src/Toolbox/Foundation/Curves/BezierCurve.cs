namespace Foundation.Curves;

/// <summary>A Bezier path in the local space of its object.</summary>
public sealed class BezierCurve : Component
{
    /// <summary>Two at least.</summary>
    [Authored] public List<BezierPoint> Points { get; set; } = [];

    /// <summary>Inserts a point on the curve between two others, which changes the shape slightly.</summary>
    public void InsertPoint(int index, float t)
    {
        var before = Points[index - 1];
        var after = Points[index];
        var tangent = BezierUtility.GetTangent(before, after, t) * BezierUtility.GetCurveLength(before, after) / 8;
        Points.Insert(index, new BezierPoint
        {
            Position = BezierUtility.Evaluate(before, after, t),
            InTangent = -tangent,
            OutTangent = tangent,
        });
    }

    public void RemovePoint(int index) => Points.RemoveAt(index);
}
