using Engine.Drawing;

namespace Foundation.ParticleSystems;

/// <summary>Adds a particle system to a batch with all compatible ones, regardless of their drawing order.</summary>
public sealed class ParticleBatchElement : Component
{
    [Authored] public ParticleSystem ParticleSystem { get; set; } = null!;

    /// <summary>Systems with another number are drawn apart, for another place in the order or another camera.</summary>
    [Authored] public int GroupKey { get; set; }

    public ParticleBatchKey RegisteredBatchKey { get; internal set; }

    /// <summary>The element's place in the batch; -1 while it is in none.</summary>
    public int RegisteredBatchIndex { get; internal set; } = -1;

    public override void OnEnable() => ParticleBatchSystem.RegisterElement(this);

    public override void OnDisable() => ParticleBatchSystem.UnregisterElement(this);
}
