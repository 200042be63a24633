namespace Engine.Drawing;

/// <summary>The inputs from which a shape places one particle.</summary>
/// <param name="Time">Seconds that the emitter has been running.</param>
/// <param name="Share">The particle's number among those born at once, from 0 to below 1.</param>
/// <param name="Duration">Seconds of one round of the effect.</param>
/// <param name="Source">See <see cref="ParticleSystem.ShapeSource"/>.</param>
public readonly record struct ParticleBirth(float Time = 0, float Share = 0, float Duration = 1, Renderer? Source = null);
