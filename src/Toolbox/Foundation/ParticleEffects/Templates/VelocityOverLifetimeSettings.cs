using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>Velocity on top of what particles were born with, over the life of each.</summary>
public sealed class VelocityOverLifetimeSettings
{
    [Authored] public MinMaxCurve LinearX { get; set; } = 0;

    [Authored] public MinMaxCurve LinearY { get; set; } = 0;

    /// <summary>Away from the emitter.</summary>
    [Authored] public MinMaxCurve Radial { get; set; } = 0;
}
