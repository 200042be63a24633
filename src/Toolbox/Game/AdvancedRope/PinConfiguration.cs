using System.Numerics;

namespace AdvancedRope;

/// <summary>Pins a point of a rope from the start.</summary>
public sealed class PinConfiguration
{
    /// <summary>-1 is the last point, -2 the one before.</summary>
    [Authored] public int NodeIndex { get; set; }

    [Authored] public SceneObject? TargetTransform { get; set; }

    [Authored] public Vector3 LocalPos { get; set; }
}
