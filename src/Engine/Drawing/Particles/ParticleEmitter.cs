using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Decides when the particles of a system are born, by its rounds, rates and bursts, and what they begin with.</summary>
sealed class ParticleEmitter(ParticleSystem system, ParticleBuffer particles)
{
    int m_births;
    float m_rateDebt, m_distanceDebt;
    Vector3 m_lastPlace;
    Vector3 m_seenVelocity;

    /// <summary>The source of everything random about the system's particles.</summary>
    public Rng Random { get; private set; } = Rng.Shared;

    /// <summary>Seconds since the first round began; below 0 during the delay.</summary>
    public float Time { get; private set; }

    /// <summary>In the world.</summary>
    public Vector3 Velocity => system.EmitterVelocity ?? system.Effect!.EmitterVelocityMode switch
    {
        EmitterVelocityMode.Custom => system.Effect.EmitterVelocity,
        EmitterVelocityMode.Rigidbody when system.Owner.GetAbove<Rigidbody>() is var body && body != null => body.Velocity,
        _ => m_seenVelocity,
    };

    public void Begin(ParticleEffect effect, bool isPrewarmed)
    {
        Random = effect.Seed != 0 ? new Rng((ulong)effect.Seed) : Rng.Shared;
        float delay = effect.Delay.Evaluate(0, Random.Value);
        Time = isPrewarmed ? 0 : -delay;
        (m_rateDebt, m_distanceDebt) = (0, 0);
        Follow();
    }

    /// <summary>Call before the particles of a step move, which may take along how fast the emitter does.</summary>
    public void MeasureVelocity(float seconds) => m_seenVelocity = (system.Owner.Position - m_lastPlace) / seconds;

    /// <summary>Births along the emitter's way start from where it stands now.</summary>
    public void Follow() => m_lastPlace = system.Owner.Position;

    public void Carry(in Matrix4x4 move) => m_lastPlace = Vector3.Transform(m_lastPlace, move);

    /// <returns>Whether more particles are still to come.</returns>
    public bool EmitDuring(ParticleEffect effect, float seconds)
    {
        float from = Time, to = Time += seconds;
        if (to < 0) return true;
        float end = effect.Loop ? float.PositiveInfinity : effect.Duration;
        from = MathF.Max(from, 0);
        if (effect.Emission.Enabled && from < end)
        {
            EmitSteadily(effect, MathF.Min(to, end) - from);
            foreach (var burst in effect.Emission.Bursts) EmitBurst(effect, burst, from, MathF.Min(to, end));
        }

        return to < end;
    }

    /// <summary>Sends particles at once.</summary>
    /// <param name="place">Where the emitter stands for them.</param>
    /// <param name="color">In place of the effect's own.</param>
    public void Emit(ParticleEffect effect, in Matrix4x4 place, int count, Color? color = null)
    {
        for (int i = 0; i < count; i++) Spawn(effect, place, 0, i / (float)count, color);
    }

    /// <summary>As <see cref="Emit"/>, with random numbers of their own.</summary>
    public void EmitSeeded(ParticleEffect effect, in Matrix4x4 place, int count, Color? color, int seed)
    {
        var random = Random;
        Random = new Rng((ulong)seed);
        Emit(effect, place, count, color);
        Random = random;
    }

    /// <summary>How far a round has come, from 0 to 1.</summary>
    static float RoundAt(ParticleEffect effect, float time) =>
        effect.Duration <= 0 ? 0 : !effect.Loop && time >= effect.Duration ? 1 : time % effect.Duration / effect.Duration;

    void EmitSteadily(ParticleEffect effect, float seconds)
    {
        var (owner, emission) = (system.Owner, effect.Emission);
        float round = RoundAt(effect, Time);
        m_rateDebt += emission.Rate.Evaluate(round, Random.Value) * emission.RateFactor * seconds;
        float way = Vector3.Distance(owner.Position, m_lastPlace);
        m_distanceDebt += emission.RateOverDistance.Evaluate(round, Random.Value) * emission.DistanceFactor * way;

        int count = (int)m_rateDebt + (int)m_distanceDebt;
        m_rateDebt -= (int)m_rateDebt;
        m_distanceDebt -= (int)m_distanceDebt;
        var place = owner.LocalToWorld;
        for (int i = 0; i < count && !particles.IsFull(effect); i++)
        {
            // Spread over the frame, in time and along the emitter's way.
            float ago = (i + 0.5f) / count;
            if (effect.Space != ParticleSpace.Local) place.Translation = Vector3.Lerp(owner.Position, m_lastPlace, ago);
            Spawn(effect, place, ago * seconds, ago);
        }
    }

    /// <summary>The time runs on through all rounds.</summary>
    void EmitBurst(ParticleEffect effect, ParticleBurst burst, float from, float to)
    {
        // Rounds that take no time would never come to an end.
        if (effect.Duration <= 0) return;
        for (int round = (int)(from / effect.Duration); round * effect.Duration < to; round++)
        {
            float start = round * effect.Duration;
            for (int cycle = 0; burst.Cycles == 0 || cycle < burst.Cycles; cycle++)
            {
                float at = burst.Time + cycle * MathF.Max(burst.Interval, 0.001f);
                if (at >= effect.Duration || start + at >= to) break;
                if (start + at < from || Random.Value > burst.Probability) continue;
                int count = (int)MathF.Round(burst.Count.Evaluate(at / effect.Duration, Random.Value));
                for (int i = 0; i < count; i++) Spawn(effect, system.Owner.LocalToWorld, to - start - at, i / (float)count);
            }
        }
    }

    /// <param name="effect">That of the system.</param>
    /// <param name="place">Where the emitter stood at the birth.</param>
    /// <param name="age">Seconds since the birth.</param>
    /// <param name="share">The particle's number among those born at once, from 0 to below 1.</param>
    /// <param name="color">In place of the effect's own.</param>
    void Spawn(ParticleEffect effect, in Matrix4x4 place, float age, float share = 0, Color? color = null)
    {
        if (particles.IsFull(effect)) return;
        float time = Math.Max(Time, 0), round = RoundAt(effect, time);
        var (shape, source, coordinates) = (effect.Shape, system.ShapeSource, system.Coordinates);
        var start = shape.Pick(Random, new ParticleBirth(time - age, share, effect.Duration, source));
        if (start.IsClipped) return;
        if (shape.TakesFrom(source)) start = coordinates.FromSource(start, source.Owner);
        var (position, velocity) = coordinates.FromEmitter(
            place, start.Position, start.Direction * effect.Speed.Evaluate(round, Random.Value));

        // A fixed share becomes the particle's own velocity, which drag changes. A curve counts in each step.
        var inherited = VelocityToInherit(effect, coordinates);
        if (inherited != default && effect.Motion.Inherited is { Mode: MinMaxMode.Constant or MinMaxMode.TwoConstants } fixedShare)
            (velocity, inherited) = (velocity + inherited * fixedShare.Evaluate(0, Random.Value), default);

        int index = particles.MakeRoom(effect);
        float width = effect.Size.Evaluate(round, Random.Value);
        ref var particle = ref particles[index];
        particle = new Particle
        {
            Position = position + velocity * age,
            Velocity = velocity,
            Way = velocity,
            Age = age,
            Lifetime = MathF.Max(effect.Lifetime.Evaluate(round, Random.Value) * LifetimeFactor(effect), 0.001f),
            Size = new Vector3(width, At(effect.Height, round, width), At(effect.Depth, round, width)),
            Rotation = new Vector3(
                At(effect.RotationX, round, 0), At(effect.RotationY, round, 0), effect.Rotation.Evaluate(round, Random.Value)),
            Color = color ?? effect.Color.Evaluate(round, Random.Value) * start.Color,
            Seed = (uint)Random.Below(int.MaxValue),
            Number = m_births++,
            Inherited = inherited,
        };
        if (effect.Flips(particle)) particle.Rotation = -particle.Rotation;
        if (shape.Aligns) particle.Rotation.Z += MathF.Atan2(velocity.X, velocity.Y) / Angles.ToRadians;
        if (effect.Trails is { Ribbons: <= 0 } trails)
        {
            particles.BeginTrail(
                index, trails.InWorld ? Vector3.Transform(particle.Position, coordinates.ToWorld) : particle.Position);
        }
    }

    /// <summary>The emitter's velocity in the space of the particles, if they take it along from their birth.</summary>
    Vector3 VelocityToInherit(ParticleEffect effect, in ParticleCoordinates coordinates) =>
        effect.Motion is { Inherited: not null, InheritsAlways: false } && effect.Space != ParticleSpace.Local
            ? Vector3.TransformNormal(Velocity, coordinates.FromWorld)
            : default;

    float LifetimeFactor(ParticleEffect effect)
    {
        if (effect.LifetimeBySpeed == null) return 1;
        var speeds = effect.EmitterSpeeds;
        float speed = (Velocity.Length() - speeds.X) / MathF.Max(speeds.Y - speeds.X, 1e-6f);
        return effect.LifetimeBySpeed.Evaluate(Math.Clamp(speed, 0, 1), Random.Value);
    }

    float At(MinMaxCurve? curve, float time, float otherwise) => curve == null ? otherwise : curve.Evaluate(time, Random.Value);
}
