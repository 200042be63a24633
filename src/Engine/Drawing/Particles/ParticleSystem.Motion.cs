using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The life of particles. They stand in the order of their birth.</summary>
public sealed partial class ParticleSystem
{
    const uint VaryX = 1, VaryY = 2, VaryZ = 3, VaryOutward = 4, VaryOrbit = 5, VarySpeed = 6, VaryLimit = 7, VaryNoise = 8, VaryGravity = 9, VarySpin = 10;

    void Spawn(ParticleEffect effect, in Matrix4x4 place, float age)
    {
        if (m_count >= effect.MaxParticles) return;
        if (m_count == m_particles.Length) Array.Resize(ref m_particles, Math.Min(Math.Max(m_count * 2, 16), effect.MaxParticles));
        var (position, direction) = effect.Shape.Pick(m_random);
        float round = effect.Duration > 0 ? Math.Max(m_time, 0) % effect.Duration / effect.Duration : 0;
        var velocity = direction * effect.Speed.Evaluate(round, m_random.Value);
        if (effect.Space == ParticleSpace.World)
        {
            if (!effect.Scales) position /= ScaleOf(place);
            position = Vector3.Transform(position, place);
            velocity = Vector3.TransformNormal(velocity, place) / (effect.Scales ? 1 : ScaleOf(place));
            velocity += m_ownVelocity * effect.Motion.Inherited;
        }

        ref var particle = ref m_particles[m_count++];
        particle = new Particle
        {
            Position = position + velocity * age,
            Velocity = velocity,
            Way = velocity,
            Age = age,
            Lifetime = MathF.Max(effect.Lifetime.Evaluate(round, m_random.Value), 0.001f),
            Size = effect.Size.Evaluate(round, m_random.Value),
            Rotation = effect.Rotation.Evaluate(round, m_random.Value),
            Color = effect.Color.Evaluate(round, m_random.Value),
            Seed = (uint)m_random.Below(int.MaxValue),
        };
        if (effect.Trails != null) BeginTrail(m_count - 1, particle.Position);
        if (SubEffects.Count > 0) SetOff(ParticleMoment.Birth, particle, 0);
    }

    void MoveParticles(ParticleEffect effect, float seconds)
    {
        var down = Physics.Physics.Gravity;
        if (effect.Space == ParticleSpace.Local) down = Vector3.Transform(down, Quaternion.Conjugate(Owner.Rotation));
        int left = 0;
        for (int i = 0; i < m_count; i++)
        {
            ref var particle = ref m_particles[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Lifetime)
            {
                if (SubEffects.Count > 0) SetOff(ParticleMoment.Death, particle, 0);
                continue;
            }

            Move(ref particle, effect, down, seconds);
            if (SubEffects.Count > 0) SetOff(ParticleMoment.Life, particle, seconds);
            if (effect.Trails != null) MoveTrail(i, particle, particle.Age - seconds, effect.Trails);
            if (left != i)
            {
                m_particles[left] = particle;
                if (effect.Trails != null) KeepTrail(i, left);
            }

            left++;
        }

        m_count = left;
    }

    void Move(ref Particle particle, ParticleEffect effect, Vector3 gravity, float seconds)
    {
        var motion = effect.Motion;
        float life = particle.Life;
        var velocity = particle.Velocity + (gravity * effect.Gravity.Evaluate(life, particle.Vary(VaryGravity)) + motion.Force) * seconds;
        if (motion.Drag > 0) velocity *= MathF.Exp(-motion.Drag * seconds);
        if (motion.SpeedLimit is { } limit) velocity = Limit(velocity, limit.Evaluate(life, particle.Vary(VaryLimit)), motion.LimitStrength, seconds);
        particle.Velocity = velocity;

        velocity += new Vector3(Value(motion.X, VaryX, particle), Value(motion.Y, VaryY, particle), Value(motion.Z, VaryZ, particle));
        var middle = effect.Space == ParticleSpace.Local ? Vector3.Zero : Owner.Position;
        var fromMiddle = particle.Position - middle;
        if (motion.Outward != null && fromMiddle.LengthSquared() > 1e-9f)
            velocity += Vector3.Normalize(fromMiddle) * Value(motion.Outward, VaryOutward, particle);
        if (motion.Noise != null) velocity += Whirl(particle.Position, motion) * Value(motion.Noise, VaryNoise, particle);
        if (motion.SpeedFactor != null) velocity *= Value(motion.SpeedFactor, VarySpeed, particle);

        particle.Way = velocity;
        particle.Position += velocity * seconds;
        if (motion.Orbit != null)
        {
            var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, Value(motion.Orbit, VaryOrbit, particle) * seconds * Angles.ToRadians);
            particle.Position = middle + Vector3.Transform(particle.Position - middle, turn);
        }

        if (effect.Look.Spin != null) particle.Rotation += Value(effect.Look.Spin, VarySpin, particle) * seconds;
    }

    /// <summary>A smooth wind that differs from place to place and changes with time.</summary>
    Vector3 Whirl(Vector3 place, ParticleMotion motion)
    {
        var p = place * motion.NoiseFrequency;
        float t = m_time * motion.NoiseSpeed;
        return new Vector3(Noise.Perlin(p.Y + t, p.Z), Noise.Perlin(p.Z + t, p.X + 31), Noise.Perlin(p.X + t, p.Y + 57)) * 2 - Vector3.One;
    }

    void SetOff(ParticleMoment moment, in Particle particle, float seconds)
    {
        var point = m_effect!.Space == ParticleSpace.Local ? Vector3.Transform(particle.Position, Owner.LocalToWorld) : particle.Position;
        foreach (var sub in SubEffects)
        {
            if (sub.Moment != moment || sub.System == null || sub.System.Effect == null) continue;
            var emission = sub.System.Effect.Emission;
            float count = moment == ParticleMoment.Life
                ? emission.Rate.Evaluate(particle.Life, m_random.Value) * seconds + m_random.Value
                : emission.Bursts.Count > 0 ? emission.Bursts[0].Count.Evaluate(0, m_random.Value) : 1;
            if (count >= 1) sub.System.EmitAt(point, (int)count, sub.InheritsColor ? particle.Color * Tint : null);
        }
    }

    static float Value(MinMaxCurve? curve, uint use, in Particle particle) => curve == null ? 0 : curve.Evaluate(particle.Life, particle.Vary(use));

    static Vector3 Limit(Vector3 velocity, float limit, float strength, float seconds)
    {
        float speed = velocity.Length();
        if (speed <= limit || speed == 0) return velocity;
        float kept = MathF.Pow(1 - Math.Clamp(strength, 0, 1), seconds * 30);
        return velocity * ((limit + (speed - limit) * kept) / speed);
    }

    static float ScaleOf(in Matrix4x4 place) => MathF.Max(new Vector3(place.M11, place.M12, place.M13).Length(), 1e-6f);
}
