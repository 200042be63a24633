/*
 * Handles what a particle triggers. Move in the motion step hands MoveToHit the particle's
 * displacement, and a raycast decides whether it moves freely or stops at a surface and bounces.
 * SetOff passes collisions, deaths and elapsed life on to the sub-effects, which spawn in their
 * own systems at the particle's world position.
 */
using System.Numerics;

namespace Engine.Drawing;

/// <summary>What a particle's collisions and death trigger.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>Moves a particle on, as far as the first collider lets it.</summary>
    void MoveToHit(ref Particle particle, Vector3 way, in Step step, ParticleCollision collision)
    {
        var from = Vector3.Transform(particle.Position, step.ToWorld);
        var worldWay = Vector3.TransformNormal(way, step.ToWorld);
        // The ray starts at the particle's centre, so it is longer by the radius to notice a
        // surface that only the edge would touch.
        float length = worldWay.Length(), radius = particle.Size.X * step.Scale * collision.Radius / 2;
        if (length < 1e-6f || !Physics.Physics.Raycast(from, worldWay / length, out var hit, length + radius, collision.Layers))
        {
            particle.Position += way;
            return;
        }

        // Life is read before the age changes below, so each curve sees the same moment.
        float life = particle.Life, random = particle.Vary(VaryHit);
        particle.Position = Vector3.Transform(hit.Point + hit.Normal * radius, step.ToSpace);
        var velocity = Vector3.TransformNormal(particle.Velocity, step.ToWorld);
        float inward = Vector3.Dot(velocity, hit.Normal);
        // A particle already leaving the surface keeps its velocity and triggers nothing.
        if (inward >= 0) return;
        var along = velocity - hit.Normal * inward;
        // With an inward speed of -4 and a bounce of 0.5, it leaves the surface at 2.
        velocity = along * (1 - collision.Friction.Evaluate(life, random))
            - hit.Normal * (inward * collision.Bounce.Evaluate(life, random));
        particle.Velocity = Vector3.TransformNormal(velocity, step.ToSpace);
        particle.Age += collision.LifetimeLoss.Evaluate(life, random) * particle.Lifetime;
        if (velocity.Length() < collision.MinSpeed) particle.Age = particle.Lifetime;
        if (SubEffects.Count > 0) SetOff(ParticleMoment.Collision, particle, 0);
    }

    void SetOff(ParticleMoment moment, in Particle particle, float seconds)
    {
        var point = Vector3.Transform(particle.Position, PlaceOfSpace(out _));
        foreach (var sub in SubEffects)
        {
            if (sub.Moment != moment || sub.System == null || sub.System.Effect == null || sub.System == this) continue;
            var emission = sub.System.Effect.Emission;
            // The random addend turns truncation into a chance: 0.2 + 0.85 spawns one, 0.2 + 0.5
            // none.
            float count = moment == ParticleMoment.Life
                ? emission.Rate.Evaluate(particle.Life, m_random.Value) * seconds + m_random.Value
                : emission.Bursts.Count > 0 ? emission.Bursts[0].Count.Evaluate(0, m_random.Value) : 1;
            if (count < 1) continue;
            sub.System.SpawnAt(point, (int)count, sub.InheritsColor ? particle.Color * Tint : null, particle.Number + 1);
        }
    }
}
