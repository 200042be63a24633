/*
 * Moves particles and turns each into a quad, spread over a parallel loop. Schedule stores the
 * frame's inputs in fields and only then starts the loop, whose Run gets a range of indices,
 * changes those particles in place and writes each quad at its particle's index. While the loop
 * runs, those fields are only read, so they must not change before it ends.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>Advances one player's particles by a frame, and builds their quads.</summary>
sealed class UpdateParticlesJob(ParticleEffectTemplate template) : ParallelLoop(batchSize: 64)
{
    // What each random choice of a particle is for.
    const uint Gravity = 0, AngularVelocity = 1, ColorOverLife = 2, SizeOverLife = 3, LinearX = 4, LinearY = 5, Radial = 6,
        SecondNoisePlane = 5, NoisePlane = 7;

    /// <summary>Each particle has two planes of the noise to itself, or neighbours would fly in step.</summary>
    const float NoiseDepth = 1000;

    ParticleEffectTemplateBlittable m_baked = template.BlittableData;
    float m_seconds;
    float m_frameSeconds;
    float m_effectTime;
    Matrix4x4 m_emitter;

    public Particle[] Particles { get; } = new Particle[template.MaxParticles];

    public Quad[] Quads { get; } = new Quad[template.MaxParticles];

    /// <summary>
    /// The count covers particles from index 0 and must not exceed the template's MaxParticles at
    /// construction, which fixed the length of both arrays.
    /// </summary>
    public void Schedule(int count, float seconds, float effectTime, in Matrix4x4 emitter)
    {
        m_baked = template.BlittableData;
        (m_frameSeconds, m_seconds) = (seconds, seconds * m_baked.SimulationSpeed);
        (m_effectTime, m_emitter) = (effectTime, emitter);
        Schedule(count);
    }

    protected override void Run(Range items)
    {
        var particles = Particles.AsSpan(items);
        var quads = Quads.AsSpan(items);
        for (int i = 0; i < particles.Length; i++)
        {
            Move(ref particles[i]);
            quads[i] = Show(particles[i]);
        }
    }

    void Move(ref Particle particle)
    {
        particle.RemainingLifetime = MathF.Max(particle.RemainingLifetime - m_seconds, 0);
        float age = particle.Age, rand = particle.Rand;
        var baked = m_baked;
        // Gravity follows the effect's time, not the particle's age, and builds up in the stored
        // velocity from frame to frame.
        particle.Velocity.Y -= baked.Gravity.Evaluate(m_effectTime, PCGHash.DeriveFloat(rand, Gravity)) * m_seconds;

        // A copy, since the velocities over lifetime are evaluated anew each frame; added to the
        // stored one, they would pile up.
        var velocity = particle.Velocity;
        if (baked.HasVelocityOverLifetime)
        {
            velocity.X += baked.LinearX.Evaluate(age, PCGHash.DeriveFloat(rand, LinearX));
            velocity.Y += baked.LinearY.Evaluate(age, PCGHash.DeriveFloat(rand, LinearY));
            // M41 and M42 hold the emitter's translation, so this points from the emitter to the
            // particle.
            var outward = particle.Position - new Vector2(m_emitter.M41, m_emitter.M42);
            float distance = outward.Length();
            // Dividing by the distance leaves only the direction; at the emitter itself there is
            // none, and 0 / 0 would give NaN.
            if (distance > 0.001f)
                velocity += outward * (baked.Radial.Evaluate(age, PCGHash.DeriveFloat(rand, Radial)) / distance);
        }

        particle.Position += velocity * m_seconds;
        if (baked.Noise is { } noise)
        {
            Drift(ref particle, noise, NoisePlane, m_seconds);

            // The second drift keeps its pace when the effect is sped up, so that a fast one doesn't look like a shaken one.
            Drift(ref particle, noise, SecondNoisePlane, m_frameSeconds);
        }

        particle.AngularVelocity = baked.AngularVelocity.Evaluate(age, PCGHash.DeriveFloat(rand, AngularVelocity));
        particle.Rotation += particle.AngularVelocity * m_seconds;
        // Size and colour are worked out from the start values each time, so the curves' factors
        // don't compound.
        particle.Scale = particle.StartScale * baked.SizeOverLifetime.Evaluate(age, PCGHash.DeriveFloat(rand, SizeOverLife));
        particle.Color = particle.StartColor * baked.ColorOverLifetime.Evaluate(age, PCGHash.DeriveFloat(rand, ColorOverLife));
    }

    static void Drift(ref Particle particle, in ParticleNoiseSettingsBlittable noise, uint plane, float seconds)
    {
        // The hash depends only on the particle's number and the plane, so a particle keeps its
        // depth for life; a derived 0.25 gives 250.
        var place = new Vector3(particle.Position, PCGHash.DeriveFloat(particle.Rand, plane) * NoiseDepth);
        particle.Position += PerlinNoise3D.SampleOctaves(place, noise) * (noise.EvaluateStrength(particle.Age) * seconds);
    }

    /// <summary>The emitter's scale and turn hold for the pictures, too.</summary>
    Quad Show(in Particle particle)
    {
        // The quad is given by its centre and two half axes. With scale 2 and rotation 90, they
        // are (0, 1, 0) and (-1, 0, 0) before TransformNormal, which applies the emitter's matrix
        // without its translation.
        float half = particle.Scale / 2;
        var (sin, cos) = MathF.SinCos(particle.Rotation * Angles.ToRadians);
        return new Quad(
            new Vector3(particle.Position, m_emitter.M43),
            particle.Color.ToPremultipliedRgba32(),
            Vector3.TransformNormal(new Vector3(cos, sin, 0) * half, m_emitter),
            Vector3.TransformNormal(new Vector3(-sin, cos, 0) * half, m_emitter),
            m_baked.SpriteUV(particle.SpriteIndex));
    }
}
