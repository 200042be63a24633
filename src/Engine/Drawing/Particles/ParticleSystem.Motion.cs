/*
 * Advances all particles by one time step. MoveParticles ages each one, lets Move apply forces and
 * displacement, sets off sub-effects, and closes the gaps that dead particles leave, keeping the
 * order. Step holds what is the same for all particles, so it is built once per call. Positions
 * and velocities are in the particles' own space, and only colliders and force fields need them
 * converted to the world. Carry and PullTo change the same particles from outside the step.
 */
using System.Numerics;
using Engine.Loop;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The simulation of particles, which are stored in spawn order.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>
    /// Each number selects one of a particle's varied values, so that its properties differ
    /// independently. Some uses add 30 or 60 for further axes or curves: VaryForce takes 11, 41 and
    /// 71. A new number must avoid these sums as well.
    /// </summary>
    const uint VaryX = 1, VaryY = 2, VaryZ = 3, VaryOutward = 4, VaryOrbit = 5, VarySpeed = 6,
        VaryLimit = 7, VaryNoise = 8, VaryGravity = 9,
        VaryForce = 11, VaryDrag = 12, VaryInherited = 13, VaryFlip = 14,
        VaryHit = 15, VaryTrail = 16, VaryLight = 17, VaryCustom1 = 18, VaryCustom2 = 19, VaryOffset = 100;

    void MoveParticles(ParticleEffect effect, float seconds)
    {
        if (m_count == 0) return;
        var step = new Step(this, effect, seconds);
        int left = 0;
        for (int i = 0; i < m_count; i++)
        {
            ref var particle = ref m_particles[i];
            // Remembered because a dead particle may stay for its trail, and its death must set
            // off sub-effects only once.
            bool wasGone = particle.IsGone;
            particle.Age += seconds;
            if (effect.End == ParticleEnd.Repeat) RepeatLife(ref particle, effect.RepeatedLife * particle.Lifetime);
            // A particle that has run out but must not vanish is held at the largest age below its
            // lifetime. It exceeds that again in the next step, so it stays where it is.
            if (!particle.IsGone) Move(ref particle, step);
            else if (effect.End != ParticleEnd.Vanish) particle.Age = MathF.BitDecrement(particle.Lifetime);
            // Checked after Move, since a collision can end the life too.
            if (particle.IsGone && !wasGone && SubEffects.Count > 0) SetOff(ParticleMoment.Death, particle, 0);
            // Being skipped here drops the particle: its slot is overwritten or falls beyond the
            // new count.
            if (particle.IsGone && (effect.Trails == null || !TrailLasts(particle, effect.Trails))) continue;

            if (SubEffects.Count > 0 && !particle.IsGone) SetOff(ParticleMoment.Life, particle, seconds);
            if (effect.Trails != null) MoveTrail(i, particle, particle.Age - seconds, effect.Trails);
            // As left never exceeds i, the copy overwrites no particle that is still to be
            // visited. Trails are stored by particle index and must move along.
            if (left != i)
            {
                m_particles[left] = particle;
                if (effect.Trails != null) KeepTrail(i, left);
            }

            left++;
        }

        m_count = left;
        // The index must stay within the remaining particles.
        if (m_oldest >= left) m_oldest = 0;
    }

    /// <summary>Takes particles that live in the world along with a move of all that surrounds them.</summary>
    internal void Carry(in Matrix4x4 move)
    {
        if (m_effect == null || m_effect.Space != ParticleSpace.World) return;
        // The remembered place goes through the same move, so its relation to the particles is
        // kept.
        m_lastPlace = Vector3.Transform(m_lastPlace, move);
        foreach (ref var particle in m_particles.AsSpan(0, m_count)) particle.Position = Vector3.Transform(particle.Position, move);
    }

    /// <summary>
    /// Call every frame: pulls each particle towards a world point, which it reaches at the end of its life. That is at most the
    /// given seconds away; longer-lived particles age faster.
    /// </summary>
    internal void PullTo(Vector3 point, float mostSeconds)
    {
        if (m_effect == null || m_count == 0 || IsPaused) return;
        float seconds = (m_effect.UnscaledTime ? Time.UnscaledDelta : Time.Delta) * m_effect.TimeFactor;
        if (seconds <= 0) return;
        var target = Vector3.Transform(point, WorldToSpace(PlaceOfSpace(out _)));
        foreach (ref var particle in m_particles.AsSpan(0, m_count))
        {
            if (particle.IsGone) continue;
            float left = particle.Lifetime - particle.Age;
            if (left > mostSeconds)
            {
                // Age and lifetime shrink by the same factor, which leaves their ratio, and so the
                // look, unchanged. With 4 seconds left of 6 and at most 1 allowed, age 2 becomes
                // 0.5 and lifetime 1.5. At least one step remains.
                float haste = MathF.Max(mostSeconds, seconds) / left;
                (particle.Age, particle.Lifetime, left) = (particle.Age * haste, particle.Lifetime * haste, left * haste);
            }

            // The share of the remaining time is also the share of the remaining way, so the
            // particle arrives as its life ends; its own velocity fades equally.
            float share = MathF.Min(seconds / left, 1);
            particle.Position = Vector3.Lerp(particle.Position, target, share);
            particle.Velocity *= 1 - share;
        }
    }

    void Move(ref Particle particle, in Step step)
    {
        var (effect, motion, seconds) = (step.Effect, step.Effect.Motion, step.Seconds);
        float life = particle.Life;
        // From here to the assignment of particle.Velocity, changes carry over to the next step.
        // Drift, noise and the speed factor come after it, because they would otherwise build up
        // from step to step.
        var velocity = particle.Velocity + step.Gravity * (effect.Gravity.Evaluate(life, particle.Vary(VaryGravity)) * seconds);
        if (step.HasForces) velocity += ForceOn(particle, velocity, step) * seconds;
        // The exponential makes constant drag independent of the step length: drag 2 leaves about
        // 37% after 0.5 seconds, in one step or in two.
        if (motion.Drag != null) velocity *= MathF.Exp(-DragOf(particle, velocity, motion) * seconds);
        if (step.HasLimits) velocity = Limit(velocity, particle, step);
        particle.Velocity = velocity;

        if (step.HasDrift) velocity += Drift(particle, step);
        if (effect.Noise != null) velocity += Blow(ref particle, effect.Noise, seconds);
        if (motion.SpeedFactor != null) velocity *= Value(motion.SpeedFactor, VarySpeed, particle);

        particle.Way = velocity;
        if (effect.Collision != null) MoveToHit(ref particle, velocity * seconds, step, effect.Collision);
        else particle.Position += velocity * seconds;
        if (step.HasOrbit) Orbit(ref particle, step);
        if (step.HasSpin) particle.Rotation += SpinOf(particle, effect) * seconds;
    }

    /// <summary>Degrees a second.</summary>
    static Vector3 SpinOf(in Particle particle, ParticleEffect effect)
    {
        var spin = effect.Look.SpinAt(particle, particle.Life);
        if (effect.Look.BySpeed is { HasSpin: true } bySpeed) spin += bySpeed.SpinAt(particle, bySpeed.At(particle));
        return Is(particle, VaryFlip, effect.FlippedRotation) ? -spin : spin;
    }

    /// <param name="part">The ages between which it goes round.</param>
    static void RepeatLife(ref Particle particle, Vector2 part)
    {
        float length = part.Y - part.X;
        // The part before X plays once, then the age circles. Between 1 and 3, an age of 3.5
        // becomes 1.5. The length check keeps the remainder from dividing by zero.
        if (particle.Age >= part.Y && length > 1e-4f) particle.Age = part.X + (particle.Age - part.Y) % length;
    }

    /// <summary>All steady pushes, in units a second squared.</summary>
    Vector3 ForceOn(in Particle particle, Vector3 velocity, in Step step)
    {
        var motion = step.Effect.Motion;
        // Randomized forces draw a new value in each step; the others keep to the particle's
        // varied value.
        var force = motion.ForceRandomized
            ? new Vector3(Moment(motion.ForceX, particle), Moment(motion.ForceY, particle), Moment(motion.ForceZ, particle))
            : Values(motion.ForceX, motion.ForceY, motion.ForceZ, VaryForce, particle);
        force = step.From(motion.ForceAxes, force);
        if (motion.OutsideForces == 0 || !ForceField.Any) return force;
        // Force fields work in world space, so position and velocity go there and the force comes
        // back.
        var outside = ForceField.ForceAt(
            Vector3.Transform(particle.Position, step.ToWorld), Vector3.TransformNormal(velocity, step.ToWorld));
        return force + Vector3.TransformNormal(outside, step.ToSpace) * motion.OutsideForces;
    }

    /// <summary>Velocity that isn't the particle's own and lasts only for this step.</summary>
    static Vector3 Drift(in Particle particle, in Step step)
    {
        var motion = step.Effect.Motion;
        var drift = step.From(motion.VelocityAxes, new Vector3(
            Value(motion.X, VaryX, particle), Value(motion.Y, VaryY, particle), Value(motion.Z, VaryZ, particle)));
        var fromMiddle = particle.Position - step.MiddleOf(particle);
        // A particle right at the middle has no outward direction, and normalizing a zero vector
        // would give NaN.
        if (motion.Outward != null && fromMiddle.LengthSquared() > 1e-9f)
            drift += Vector3.Normalize(fromMiddle) * Value(motion.Outward, VaryOutward, particle);
        if (motion.Inherited == null) return drift;
        // The step's emitter velocity is zero unless the effect always inherits and the particles
        // live outside the emitter's space.
        return drift + (particle.Inherited + step.EmitterVelocity) * Value(motion.Inherited, VaryInherited, particle);
    }

    static void Orbit(ref Particle particle, in Step step)
    {
        var motion = step.Effect.Motion;
        var angles = step.From(motion.VelocityAxes, new Vector3(
            Value(motion.OrbitX, VaryOrbit + 30, particle),
            Value(motion.Orbit, VaryOrbit, particle),
            Value(motion.OrbitZ, VaryOrbit + 60, particle)));
        // The three speeds in degrees a second form one vector: its direction is the axis and its
        // length the angular speed. The check prevents a division by zero.
        float angle = angles.Length();
        if (angle < 1e-6f) return;
        var turn = Quaternion.CreateFromAxisAngle(angles / angle, angle * step.Seconds * Angles.ToRadians);
        var middle = step.MiddleOf(particle);
        particle.Position = middle + Vector3.Transform(particle.Position - middle, turn);
    }

    static float DragOf(in Particle particle, Vector3 velocity, ParticleMotion motion)
    {
        float drag = Value(motion.Drag, VaryDrag, particle);
        if (motion.DragBySize) drag *= particle.Size.X;
        return motion.DragBySpeed ? drag * velocity.Length() : drag;
    }

    static Vector3 Limit(Vector3 velocity, in Particle particle, in Step step)
    {
        var (motion, seconds) = (step.Effect.Motion, step.Seconds);
        velocity = step.To(motion.LimitAxes, velocity);
        // The strength is the share of the excess removed in 1/30 second. At 0.5, a step of that
        // length keeps half and one of 1/60 about 0.71, so two of those also keep half.
        float life = particle.Life, kept = MathF.Pow(1 - Math.Clamp(motion.LimitStrength, 0, 1), seconds * 30);
        // Scaling by new over old speed keeps the direction; the pattern leaves out a speed of
        // zero, which would divide by zero.
        if (motion.SpeedLimit != null && velocity.Length() is > 0 and var speed)
            velocity *= Limit(speed, motion.SpeedLimit.Evaluate(life, particle.Vary(VaryLimit)), kept) / speed;
        if (motion.LimitX != null) velocity.X = Limit(velocity.X, motion.LimitX.Evaluate(life, particle.Vary(VaryLimit)), kept);
        if (motion.LimitY != null) velocity.Y = Limit(velocity.Y, motion.LimitY.Evaluate(life, particle.Vary(VaryLimit)), kept);
        if (motion.LimitZ != null) velocity.Z = Limit(velocity.Z, motion.LimitZ.Evaluate(life, particle.Vary(VaryLimit)), kept);
        return step.From(motion.LimitAxes, velocity);
    }

    /// <summary>
    /// Only the excess shrinks and the sign stays: speed -10 with limit 4 and kept 0.5 gives -7.
    /// </summary>
    static float Limit(float speed, float limit, float kept) =>
        MathF.Abs(speed) <= limit ? speed : MathF.CopySign(limit + (MathF.Abs(speed) - limit) * kept, speed);

    static float Value(MinMaxCurve? curve, uint use, in Particle particle) =>
        curve == null ? 0 : curve.Evaluate(particle.Life, particle.Vary(use));

    static Vector3 Values(MinMaxCurve? x, MinMaxCurve? y, MinMaxCurve? z, uint use, in Particle particle) =>
        new(Value(x, use, particle), Value(y, use + 30, particle), Value(z, use + 60, particle));

    /// <summary>A value that is randomized anew in every step.</summary>
    float Moment(MinMaxCurve? curve, in Particle particle) => curve == null ? 0 : curve.Evaluate(particle.Life, m_random.Value);
}
