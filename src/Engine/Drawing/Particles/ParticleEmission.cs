using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>When particles are born.</summary>
public sealed class ParticleEmission
{
    [Authored] public bool Enabled { get; set; } = true;

    /// <summary>Particles a second.</summary>
    [Authored] public MinMaxCurve Rate { get; set; } = 0;

    /// <summary>Particles per unit of distance that the emitter moves.</summary>
    [Authored] public MinMaxCurve RateOverDistance { get; set; } = 0;

    /// <summary>Multiplies <see cref="Rate"/>.</summary>
    [Authored] public float RateFactor { get; set; } = 1;

    /// <summary>Multiplies <see cref="RateOverDistance"/>.</summary>
    [Authored] public float DistanceFactor { get; set; } = 1;

    [Authored] public List<ParticleBurst> Bursts { get; set; } = [];
}
