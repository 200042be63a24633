using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>Curl noise. It never drives particles together, since it is free of divergence.</summary>
public sealed class ParticleNoiseSettings
{
    /// <summary>Spatial frequency of the noise, per unit.</summary>
    [Authored] public float Frequency { get; set; } = 1;

    /// <summary>"1 to 3" grows from birth to death, and a single number from 0. Curves are not used.</summary>
    [Authored] public MinMaxCurve Strength { get; set; } = 0.5f;

    /// <summary>The number of ever finer noise layers.</summary>
    [Authored] public int OctaveCount { get; set; } = 1;

    /// <summary>The strength of a layer, as a part of the one before.</summary>
    [Authored] public float OctaveMultiplier { get; set; } = 0.5f;

    /// <summary>The frequency of a layer, as a multiple of the one before.</summary>
    [Authored] public float OctaveScale { get; set; } = 2;

    /// <summary>Small whirls lose strength twice as fast.</summary>
    [Authored] public bool Damping { get; set; } = true;
}
