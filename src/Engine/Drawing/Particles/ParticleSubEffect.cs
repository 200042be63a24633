using Engine.Maths;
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

    /// <param name="particle">The one that triggers it.</param>
    /// <param name="seconds">How long that has lived since the last time, for <see cref="ParticleMoment.Life"/>.</param>
    /// <returns>The number of particles to send.</returns>
    internal int CountFor(in Particle particle, float seconds, Rng random)
    {
        var emission = System.Effect!.Emission;
        return (int)(Moment == ParticleMoment.Life
            ? emission.Rate.Evaluate(particle.Life, random.Value) * seconds + random.Value
            : emission.Bursts.Count > 0 ? emission.Bursts[0].Count.Evaluate(0, random.Value) : 1);
    }
}

/// <summary>When a particle triggers a sub-effect.</summary>
public enum ParticleMoment
{
    Birth,

    /// <summary>At the other system's rate, as long as the particle lives.</summary>
    Life,

    Death,

    /// <summary>When it hits a collider.</summary>
    Collision,
}
