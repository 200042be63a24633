using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>What moves particles after their birth. Curves run over the life of each, from 0 to 1; what is missing does nothing.</summary>
public sealed class ParticleMotion
{
    /// <summary>Velocity on top of what the particle was born with.</summary>
    [Authored] public MinMaxCurve? X { get; set; }

    [Authored] public MinMaxCurve? Y { get; set; }

    [Authored] public MinMaxCurve? Z { get; set; }

    /// <summary>Velocity away from the emitter.</summary>
    [Authored] public MinMaxCurve? Outward { get; set; }

    /// <summary>Turns about the emitter's y axis, in degrees a second.</summary>
    [Authored] public MinMaxCurve? Orbit { get; set; }

    /// <summary>Applied to the whole way.</summary>
    [Authored] public MinMaxCurve? SpeedFactor { get; set; }

    /// <summary>A steady push, in units a second squared.</summary>
    [Authored] public Vector3 Force { get; set; }

    /// <summary>The part of the speed lost in a second.</summary>
    [Authored] public float Drag { get; set; }

    /// <summary>Faster ones are slowed down to this.</summary>
    [Authored] public MinMaxCurve? SpeedLimit { get; set; }

    /// <summary>How much of what lies beyond the limit goes in a thirtieth of a second.</summary>
    [Authored] public float LimitStrength { get; set; } = 1;

    /// <summary>How much of the emitter's own velocity particles take along.</summary>
    [Authored] public float Inherited { get; set; }

    /// <summary>Strength of a wind that whirls.</summary>
    [Authored] public MinMaxCurve? Noise { get; set; }

    /// <summary>Whirls a unit.</summary>
    [Authored] public float NoiseFrequency { get; set; } = 0.5f;

    /// <summary>How fast the whirls change.</summary>
    [Authored] public float NoiseSpeed { get; set; } = 0.3f;
}
