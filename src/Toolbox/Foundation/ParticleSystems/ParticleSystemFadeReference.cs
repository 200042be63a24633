using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleSystems;

/// <summary>The colours between which a <see cref="ParticleSystemFadeController"/> fades a particle system.</summary>
public sealed class ParticleSystemFadeReference
{
    [Authored] public ParticleSystem ParticleSystem { get; set; } = null!;

    [Authored] public Color EnabledParticleColor { get; set; } = Color.White;

    [Authored] public Color DisabledParticleColor { get; set; } = Color.White.WithAlpha(0);
}
