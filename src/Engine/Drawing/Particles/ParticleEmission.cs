using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>When particles are born.</summary>
public sealed class ParticleEmission
{
    [Authored] public bool Enabled { get; set; } = true;

    /// <summary>Particles a second.</summary>
    [Authored] public MinMaxCurve Rate { get; set; } = 0;

    /// <summary>Particles a unit of the emitter's way.</summary>
    [Authored] public MinMaxCurve RateOverDistance { get; set; } = 0;

    /// <summary>Applied to <see cref="Rate"/>.</summary>
    [Authored] public float RateFactor { get; set; } = 1;

    /// <summary>Applied to <see cref="RateOverDistance"/>.</summary>
    [Authored] public float DistanceFactor { get; set; } = 1;

    [Authored] public List<ParticleBurst> Bursts { get; set; } = [];
}
