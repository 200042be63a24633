using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>When particles are born.</summary>
public sealed class EmissionSettings
{
    /// <summary>Particles a second.</summary>
    [Authored] public MinMaxCurve RateOverTime { get; set; } = 10;

    [Authored] public List<Burst> Bursts { get; set; } = [];
}
