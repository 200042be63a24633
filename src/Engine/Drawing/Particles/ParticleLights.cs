using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Lets particles emit light. A frame uses the eight brightest lights of all effects.</summary>
public sealed class ParticleLights
{
    /// <summary>The share of particles that shine.</summary>
    [Authored] public float Ratio { get; set; } = 1;

    /// <summary>How far the light reaches, in units.</summary>
    [Authored] public MinMaxCurve Range { get; set; } = 4;

    [Authored] public MinMaxCurve Intensity { get; set; } = 1;

    /// <summary>Larger particles shine further.</summary>
    [Authored] public bool SizeAffectsRange { get; set; }

    /// <summary>Lights fade as their particles do.</summary>
    [Authored] public bool AlphaAffectsIntensity { get; set; } = true;

    /// <summary>Otherwise the light is white.</summary>
    [Authored] public bool UsesParticleColor { get; set; } = true;
}
