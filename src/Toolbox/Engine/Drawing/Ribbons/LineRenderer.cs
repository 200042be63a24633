using System.Numerics;

namespace Engine.Drawing;

/// <summary>A ribbon through given points.</summary>
public sealed class LineRenderer : RibbonRenderer
{
    [Authored] public List<Vector3> Points { get; set; } = [];

    /// <summary>The points are places in the world; otherwise they move with the object.</summary>
    [Authored] public bool InWorld { get; set; } = true;

    /// <summary>The line returns to its start.</summary>
    [Authored] public bool Closed { get; set; }

    protected override int PointCount => Closed && Points.Count > 1 ? Points.Count + 1 : Points.Count;

    protected override Vector3 PointAt(int index)
    {
        var point = Points[index % Points.Count];
        return InWorld ? point : Vector3.Transform(point, Owner.LocalToWorld);
    }
}
