using Engine.Objects;

namespace Foundation.Curves;

/// <summary>A way through the scene, in the space of its object.</summary>
public sealed class BezierCurve : Component
{
    /// <summary>Two at least.</summary>
    [Authored] public List<BezierPoint> Points { get; set; } = [];
}
