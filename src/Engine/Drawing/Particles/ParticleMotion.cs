using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>What moves particles after birth. Curves run over each life, from 0 to 1; unset ones have no effect.</summary>
public sealed class ParticleMotion
{
    /// <summary>Velocity on top of what the particle was born with.</summary>
    [Authored] public MinMaxCurve? X { get; set; }

    [Authored] public MinMaxCurve? Y { get; set; }

    [Authored] public MinMaxCurve? Z { get; set; }

    /// <summary>A steady push, in units a second squared.</summary>
    [Authored] public MinMaxCurve? ForceX { get; set; }

    [Authored] public MinMaxCurve? ForceY { get; set; }

    [Authored] public MinMaxCurve? ForceZ { get; set; }

    /// <summary>Pushes vary from moment to moment, not from particle to particle.</summary>
    [Authored] public bool ForceRandomized { get; set; }

    /// <summary>Of the velocities above and of the orbits.</summary>
    [Authored] public ParticleAxes VelocityAxes { get; set; }

    [Authored] public ParticleAxes ForceAxes { get; set; }

    /// <summary>Velocity away from the emitter.</summary>
    [Authored] public MinMaxCurve? Outward { get; set; }

    /// <summary>Turns about the y axis, in degrees a second.</summary>
    [Authored] public MinMaxCurve? Orbit { get; set; }

    [Authored] public MinMaxCurve? OrbitX { get; set; }

    [Authored] public MinMaxCurve? OrbitZ { get; set; }

    /// <summary>The middle of all turns and of <see cref="Outward"/>, seen from the emitter.</summary>
    [Authored] public MinMaxCurve? OrbitOffsetX { get; set; }

    [Authored] public MinMaxCurve? OrbitOffsetY { get; set; }

    [Authored] public MinMaxCurve? OrbitOffsetZ { get; set; }

    /// <summary>Multiplies the total velocity.</summary>
    [Authored] public MinMaxCurve? SpeedFactor { get; set; }

    /// <summary>The part of the speed lost in a second.</summary>
    [Authored] public MinMaxCurve? Drag { get; set; }

    /// <summary>Drag grows with the particle's size.</summary>
    [Authored] public bool DragBySize { get; set; }

    /// <summary>Drag grows with the particle's speed.</summary>
    [Authored] public bool DragBySpeed { get; set; }

    /// <summary>Faster ones are slowed down to this.</summary>
    [Authored] public MinMaxCurve? SpeedLimit { get; set; }

    /// <summary>The same along single axes.</summary>
    [Authored] public MinMaxCurve? LimitX { get; set; }

    [Authored] public MinMaxCurve? LimitY { get; set; }

    [Authored] public MinMaxCurve? LimitZ { get; set; }

    [Authored] public ParticleAxes LimitAxes { get; set; }

    /// <summary>The share of the excess speed that is removed in a thirtieth of a second.</summary>
    [Authored] public float LimitStrength { get; set; } = 1;

    /// <summary>How much of the emitter's own velocity particles take along.</summary>
    [Authored] public MinMaxCurve? Inherited { get; set; }

    /// <summary>The particles follow what the emitter does later, too.</summary>
    [Authored] public bool InheritsAlways { get; set; }
}

/// <summary>The axes along which a velocity, push or limit is given.</summary>
public enum ParticleAxes
{
    /// <summary>The axes of what the particles move along with: see <see cref="ParticleSpace"/>.</summary>
    Space,

    Emitter,
    World,
}
