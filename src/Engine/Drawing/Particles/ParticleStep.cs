/*
 * Moves a system's particles on by one step. The constructor gathers what holds for all of them in
 * that step: gravity and axes in the particles' space, the emitter's velocity and flags for the
 * features in use. Run then ages each particle, lets Move change its velocity and place, shifts
 * its trail and closes the gaps that dropped ones leave. A particle's Velocity carries over
 * between steps, while drift, noise and the speed factor are worked out anew and not stored in it.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>
/// Moves the particles of a system on by one step of time. Holds what they all share in it, and which features of the effect are
/// in use.
/// </summary>
readonly struct ParticleStep
{
    /// <summary>
    /// Keys for Particle.Vary. Values and Orbit add 30 and 60 for further axes, so a new key must
    /// keep clear of those sums too: force takes 11, 41 and 71.
    /// </summary>
    const uint VaryX = 1, VaryY = 2, VaryZ = 3, VaryOutward = 4, VaryOrbit = 5, VarySpeed = 6, VaryLimit = 7, VaryGravity = 9,
        VaryForce = 11, VaryDrag = 12, VaryInherited = 13, VaryOffset = 100;

    readonly ParticleEffect m_effect;
    readonly Rng m_random;
    readonly float m_time, m_seconds;

    readonly Matrix4x4 m_toWorld;

    /// <summary>In the space of the particles, as all that follows.</summary>
    readonly Vector3 m_gravity;

    /// <summary>From the emitter's own space to that of the particles.</summary>
    readonly Matrix4x4 m_fromEmitter;

    readonly Quaternion m_emitterAxes, m_worldAxes;

    /// <summary>The emitter's, if particles keep following it.</summary>
    readonly Vector3 m_emitterVelocity;

    /// <summary>
    /// Found once a step to spare each particle the tests. A new curve must be added to its flag,
    /// or it does nothing when used alone.
    /// </summary>
    readonly bool m_hasForces, m_hasLimits, m_hasDrift, m_hasOrbit, m_hasSpin, m_hasOffset;

    public ParticleStep(ParticleSystem system, ParticleEffect effect, ParticleEmitter emitter, float seconds)
    {
        (m_effect, m_seconds, m_gravity) = (effect, seconds, Physics.Gravity);
        (m_random, m_time) = (emitter.Random, emitter.Time);
        // Must come before the turn into the particles' space, as z is still the world's here.
        if (effect.GravitySource == ParticleGravity.Flat) m_gravity.Z = 0;
        var coordinates = system.Coordinates;
        m_toWorld = coordinates.ToWorld;
        var (owner, carrier, motion) = (system.Owner, coordinates.Carrier, effect.Motion);
        m_worldAxes = carrier != null ? Quaternion.Conjugate(carrier.Rotation) : Quaternion.Identity;
        m_emitterAxes = m_worldAxes * owner.Rotation;
        // The left matrix applies first, so this goes from the owner to the world and on into the
        // particles' space.
        m_fromEmitter = carrier == owner ? Matrix4x4.Identity : owner.LocalToWorld * coordinates.FromWorld;
        m_gravity = Vector3.Transform(m_gravity, m_worldAxes);
        if (motion.InheritsAlways && carrier != owner)
            m_emitterVelocity = Vector3.TransformNormal(emitter.Velocity, coordinates.FromWorld);
        m_hasOffset = motion.OrbitOffsetX != null || motion.OrbitOffsetY != null || motion.OrbitOffsetZ != null;
        m_hasForces = motion.ForceX != null || motion.ForceY != null || motion.ForceZ != null;
        m_hasLimits = motion.SpeedLimit != null || motion.LimitX != null || motion.LimitY != null || motion.LimitZ != null;
        m_hasDrift = motion.X != null || motion.Y != null || motion.Z != null
            || motion.Outward != null || motion.Inherited != null;
        m_hasOrbit = motion.Orbit != null || motion.OrbitX != null || motion.OrbitZ != null;
        var look = effect.Look;
        m_hasSpin = look.HasSpin || look.BySpeed is { HasSpin: true };
    }

    /// <summary>Ages and moves all particles, and drops those that are gone with their trails.</summary>
    public void Run(ParticleBuffer particles)
    {
        var (effect, trails, seconds) = (m_effect, m_effect.Trails, m_seconds);
        // Counts those kept so far and is the slot for the next. It never passes i, so none is
        // overwritten before its turn: if 1 of 0 to 3 goes, 2 and 3 move to 1 and 2.
        int left = 0;
        for (int i = 0; i < particles.Count; i++)
        {
            ref var particle = ref particles[i];
            particle.Age += seconds;
            // Comes before the test for being gone, so that an age past the end is wrapped in
            // time. RepeatedLife is in shares of the lifetime.
            if (effect.End == ParticleEnd.Repeat) RepeatLife(ref particle, effect.RepeatedLife * particle.Lifetime);
            // Particles that don't vanish are held at the end of their life: the age is set back
            // to just below Lifetime, and they aren't moved.
            if (!particle.IsGone) Move(ref particle);
            else if (effect.End != ParticleEnd.Vanish) particle.Age = MathF.BitDecrement(particle.Lifetime);
            // A particle that is gone stays, unmoved, for as long as its trail outlasts it.
            if (particle.IsGone && (trails == null || !trails.LastsBeyond(particle))) continue;

            // Works on slot i, so it has to run before the particle and its trail move to another
            // slot.
            if (trails is { Ribbons: <= 0 }) MoveTrail(particles.TrailOf(i), particle, trails);
            if (left != i) particles.Move(i, left, withTrail: trails != null);
            left++;
        }

        particles.Truncate(left);
    }

    /// <param name="part">The ages between which it goes round.</param>
    static void RepeatLife(ref Particle particle, Vector2 part)
    {
        float length = part.Y - part.X;
        // With ages from 0.5 to 1.5, 1.6 becomes 0.6. The remainder copes with steps longer than
        // the range; an empty range is skipped, as its remainder would be NaN.
        if (particle.Age >= part.Y && length > 1e-4f) particle.Age = part.X + (particle.Age - part.Y) % length;
    }

    void Move(ref Particle particle)
    {
        var (effect, motion, seconds) = (m_effect, m_effect.Motion, m_seconds);
        float life = particle.Life;
        var velocity = particle.Velocity + m_gravity * (effect.Gravity.Evaluate(life, particle.Vary(VaryGravity)) * seconds);
        if (m_hasForces) velocity += ForceOn(particle) * seconds;
        // The exponential doesn't turn the velocity round, however long the step: drag 2 for 0.5
        // seconds keeps about 0.37 of it.
        if (motion.Drag != null) velocity *= MathF.Exp(-DragOf(particle, velocity, motion) * seconds);
        if (m_hasLimits) velocity = Limit(velocity, particle);
        // Stored before drift and noise are added, which would otherwise pile up from step to
        // step.
        particle.Velocity = velocity;

        if (m_hasDrift) velocity += Drift(particle);
        if (effect.Noise != null) velocity += effect.Noise.Blow(ref particle, m_time, seconds);
        if (motion.SpeedFactor != null) velocity *= Value(motion.SpeedFactor, VarySpeed, particle);

        // ParticleSpeedLook.At reads its length, so drift and noise count as speed; the orbit
        // doesn't.
        particle.Way = velocity;
        particle.Position += velocity * seconds;
        if (m_hasOrbit) Orbit(ref particle);
        if (m_hasSpin) particle.Rotation += effect.SpinOf(particle) * seconds;
    }

    /// <summary>All steady pushes, in units a second squared.</summary>
    Vector3 ForceOn(in Particle particle)
    {
        var motion = m_effect.Motion;
        var force = motion.ForceRandomized
            ? new Vector3(Moment(motion.ForceX, particle), Moment(motion.ForceY, particle), Moment(motion.ForceZ, particle))
            : Values(motion.ForceX, motion.ForceY, motion.ForceZ, VaryForce, particle);
        return From(motion.ForceAxes, force);
    }

    /// <summary>Velocity that isn't the particle's own and lasts only for this step.</summary>
    Vector3 Drift(in Particle particle)
    {
        var motion = m_effect.Motion;
        var drift = From(motion.VelocityAxes, new Vector3(
            Value(motion.X, VaryX, particle), Value(motion.Y, VaryY, particle), Value(motion.Z, VaryZ, particle)));
        var fromMiddle = particle.Position - MiddleOf(particle);
        if (motion.Outward != null && fromMiddle.LengthSquared() > 1e-9f)
            drift += Vector3.Normalize(fromMiddle) * Value(motion.Outward, VaryOutward, particle);
        if (motion.Inherited == null) return drift;
        return drift + (particle.Inherited + m_emitterVelocity) * Value(motion.Inherited, VaryInherited, particle);
    }

    void Orbit(ref Particle particle)
    {
        var motion = m_effect.Motion;
        var angles = From(motion.VelocityAxes, new Vector3(
            Value(motion.OrbitX, VaryOrbit + 30, particle),
            Value(motion.Orbit, VaryOrbit, particle),
            Value(motion.OrbitZ, VaryOrbit + 60, particle)));
        float angle = angles.Length();
        if (angle < 1e-6f) return;
        // The three angles form one vector, whose direction is the axis and whose length is the
        // speed: (3, 4, 0) turns by 5 degrees a second round (0.6, 0.8, 0).
        var turn = Quaternion.CreateFromAxisAngle(angles / angle, angle * m_seconds * Angles.ToRadians);
        var middle = MiddleOf(particle);
        particle.Position = middle + Vector3.Transform(particle.Position - middle, turn);
    }

    /// <summary>What the particle orbits and moves outward from.</summary>
    Vector3 MiddleOf(in Particle particle)
    {
        if (!m_hasOffset) return m_fromEmitter.Translation;
        var motion = m_effect.Motion;
        return Vector3.Transform(
            Values(motion.OrbitOffsetX, motion.OrbitOffsetY, motion.OrbitOffsetZ, VaryOffset, particle), m_fromEmitter);
    }

    static float DragOf(in Particle particle, Vector3 velocity, ParticleMotion motion)
    {
        float drag = Value(motion.Drag, VaryDrag, particle);
        if (motion.DragBySize) drag *= particle.Size.X;
        return motion.DragBySpeed ? drag * velocity.Length() : drag;
    }

    Vector3 Limit(Vector3 velocity, in Particle particle)
    {
        var motion = m_effect.Motion;
        velocity = To(motion.LimitAxes, velocity);
        // The share of the excess speed that is kept, set for a 30th of a second so that the step
        // length doesn't matter: strength 0.19 keeps 0.81 in 1/30 and 0.9 in 1/60 of a second.
        float life = particle.Life, kept = MathF.Pow(1 - Math.Clamp(motion.LimitStrength, 0, 1), m_seconds * 30);
        if (motion.SpeedLimit != null && velocity.Length() is > 0 and var speed)
            velocity *= Limit(speed, motion.SpeedLimit.Evaluate(life, particle.Vary(VaryLimit)), kept) / speed;
        if (motion.LimitX != null) velocity.X = Limit(velocity.X, motion.LimitX.Evaluate(life, particle.Vary(VaryLimit)), kept);
        if (motion.LimitY != null) velocity.Y = Limit(velocity.Y, motion.LimitY.Evaluate(life, particle.Vary(VaryLimit)), kept);
        if (motion.LimitZ != null) velocity.Z = Limit(velocity.Z, motion.LimitZ.Evaluate(life, particle.Vary(VaryLimit)), kept);
        return From(motion.LimitAxes, velocity);
    }

    /// <summary>
    /// Speed -10 with limit 4 and kept 0.5 gives -7.
    /// </summary>
    static float Limit(float speed, float limit, float kept) =>
        MathF.Abs(speed) <= limit ? speed : MathF.CopySign(limit + (MathF.Abs(speed) - limit) * kept, speed);

    /// <summary>Moves the points on, as far as the time that passed is of the trail's own.</summary>
    void MoveTrail(Span<Vector4> points, in Particle particle, ParticleTrails trails)
    {
        float step = trails.LifetimeOf(particle) / ParticleBuffer.TrailLength, before = particle.Age - m_seconds;
        // Counts the marks, step seconds apart, that the age has passed: with 0.1, going from 0.25
        // to 0.47 gives 4 - 2 = 2. After TrailLength moves no old point is left, so more would be
        // wasted.
        int moves = Math.Min((int)(particle.Age / step) - (int)(before / step), ParticleBuffer.TrailLength);
        for (int i = 0; i < moves; i++)
        {
            points[..^1].CopyTo(points[1..]);
            var now = trails.InWorld ? Vector3.Transform(particle.Position, m_toWorld) : particle.Position;
            float way = Vector3.Distance(now, points[0].AsVector3());
            // The newest point is first, and W is the way covered up to it. A particle that hardly
            // moved leaves the front a double of the second point, so the trail still draws in
            // behind it.
            if (way >= trails.MinVertexDistance) points[0] = new Vector4(now, points[0].W + way);
        }
    }

    /// <summary>From the given axes to those of the particles' space.</summary>
    Vector3 From(ParticleAxes axes, Vector3 way) => axes == ParticleAxes.Space ? way : Vector3.Transform(way, TurnOf(axes));

    Vector3 To(ParticleAxes axes, Vector3 way) =>
        axes == ParticleAxes.Space ? way : Vector3.Transform(way, Quaternion.Conjugate(TurnOf(axes)));

    /// <summary>
    /// From and To deal with Space themselves, so what isn't Emitter here is the world.
    /// </summary>
    Quaternion TurnOf(ParticleAxes axes) => axes == ParticleAxes.Emitter ? m_emitterAxes : m_worldAxes;

    /// <summary>
    /// A missing curve counts as 0, which is why Move tests SpeedFactor for null first: a factor of
    /// 0 would stop the particle.
    /// </summary>
    static float Value(MinMaxCurve? curve, uint use, in Particle particle) =>
        curve == null ? 0 : curve.Evaluate(particle.Life, particle.Vary(use));

    static Vector3 Values(MinMaxCurve? x, MinMaxCurve? y, MinMaxCurve? z, uint use, in Particle particle) =>
        new(Value(x, use, particle), Value(y, use + 30, particle), Value(z, use + 60, particle));

    /// <summary>A value that is randomized anew in every step.</summary>
    float Moment(MinMaxCurve? curve, in Particle particle) => curve == null ? 0 : curve.Evaluate(particle.Life, m_random.Value);
}
