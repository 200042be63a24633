using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A sub-emitter: an effect that particles trigger at their position.</summary>
public sealed class ParticleSubEffect
{
    [Authored] public ParticleMoment Moment { get; set; } = ParticleMoment.Death;

    /// <summary>At birth and death it sends its first burst.</summary>
    [Authored] public ParticleSystem System { get; set; } = null!;

    /// <summary>The others take the particle's colour.</summary>
    [Authored] public bool InheritsColor { get; set; }
}
