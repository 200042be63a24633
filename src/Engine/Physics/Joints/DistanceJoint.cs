using Engine.Objects;

namespace Engine.Physics;

/// <summary>A string, a rod or a spring: keeps the distance of two points between a least and a greatest value.</summary>
public sealed class DistanceJoint : Joint
{
    [Authored]
    public float MinDistance { get; set; }

    [Authored]
    public float MaxDistance { get; set; }

    /// <summary>Force per unit of stretch beyond the limits; 0 makes them hard.</summary>
    [Authored]
    public float Spring { get; set; }

    /// <summary>Force per unit of speed while beyond the limits.</summary>
    [Authored]
    public float Damper { get; set; }
}
