using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>How particles are spawned.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>The index of the oldest particle, once slots are being reused.</summary>
    int m_oldest;

    int m_births;

    /// <param name="effect">That of the system.</param>
    /// <param name="place">Where the emitter stood at the birth.</param>
    /// <param name="age">Seconds since the birth.</param>
    /// <param name="share">The particle's number among those born at once, from 0 to below 1.</param>
    /// <param name="color">In place of the effect's own.</param>
    /// <param name="parent">See <see cref="Particle.Parent"/>.</param>
    void Spawn(ParticleEffect effect, in Matrix4x4 place, float age, float share = 0, Color? color = null, int parent = 0)
    {
        if (IsFull(effect)) return;
        float time = Math.Max(m_time, 0), round = RoundAt(effect, time);
        var shape = effect.Shape;
        var start = shape.Pick(m_random, new ParticleBirth(time - age, share, effect.Duration, ShapeSource));
        if (start.IsClipped) return;
        if (shape.TakesFrom(ShapeSource)) start = FromSource(start, ShapeSource.Owner, effect);
        var (position, velocity) = ToSpace(
            effect, place, start.Position, start.Direction * effect.Speed.Evaluate(round, m_random.Value));

        // A fixed share becomes the particle's own velocity, which drag and collisions change. A curve counts in each step.
        var inherited = VelocityToInherit(effect);
        if (inherited != default && effect.Motion.Inherited is { Mode: MinMaxMode.Constant or MinMaxMode.TwoConstants } fixedShare)
            (velocity, inherited) = (velocity + inherited * fixedShare.Evaluate(0, m_random.Value), default);

        int index = MakeRoom(effect);
        float width = effect.Size.Evaluate(round, m_random.Value);
        ref var particle = ref m_particles[index];
        particle = new Particle
        {
            Position = position + velocity * age,
            Velocity = velocity,
            Way = velocity,
            Age = age,
            Lifetime = MathF.Max(effect.Lifetime.Evaluate(round, m_random.Value) * LifetimeFactor(effect), 0.001f),
            Size = new Vector3(width, At(effect.Height, round, width), At(effect.Depth, round, width)),
            Rotation = new Vector3(
                At(effect.RotationX, round, 0), At(effect.RotationY, round, 0), effect.Rotation.Evaluate(round, m_random.Value)),
            Color = color ?? effect.Color.Evaluate(round, m_random.Value) * start.Color,
            Seed = (uint)m_random.Below(int.MaxValue),
            Number = m_births++,
            Parent = parent,
            Inherited = inherited,
        };
        if (Is(particle, VaryFlip, effect.FlippedRotation)) particle.Rotation = -particle.Rotation;
        if (shape.Aligns) particle.Rotation.Z += MathF.Atan2(velocity.X, velocity.Y) / Angles.ToRadians;
        if (effect.Trails != null) BeginTrail(index, effect.Trails);
        if (SubEffects.Count > 0) SetOff(ParticleMoment.Birth, particle, 0);
    }

    bool IsFull(ParticleEffect effect) => m_count >= effect.MaxParticles && (effect.End == ParticleEnd.Vanish || m_count == 0);

    /// <summary>Finds a free slot, or reuses that of the oldest particle if it is only waiting to be replaced.</summary>
    int MakeRoom(ParticleEffect effect)
    {
        if (m_count >= effect.MaxParticles)
        {
            int oldest = m_oldest;
            m_oldest = (m_oldest + 1) % m_count;
            return oldest;
        }

        if (m_count == m_particles.Length)
            Array.Resize(ref m_particles, Math.Min(Math.Max(m_count * 2, 16), effect.MaxParticles));
        return m_count++;
    }

    /// <summary>From the space of the <see cref="ShapeSource"/> to the emitter's own.</summary>
    ParticleStart FromSource(in ParticleStart start, SceneObject source, ParticleEffect effect)
    {
        var position = Owner.ToLocal(source.ToWorld(start.Position));

        // This scaling takes the parents' scale out of every place, but the source stands where it is.
        if (effect.Scaling == ParticleScaling.Own && ScaleNow(effect) is not 0 and var scale)
            position *= ScaleOf(Owner.LocalToWorld) / scale;
        var direction = Vector3.Transform(start.Direction, Quaternion.Conjugate(Owner.Rotation) * source.Rotation);
        return start with { Position = position, Direction = direction };
    }

    /// <summary>The emitter's velocity in the space of the particles, if they take it along from their birth.</summary>
    Vector3 VelocityToInherit(ParticleEffect effect) =>
        effect.Motion is { Inherited: not null, InheritsAlways: false } && effect.Space != ParticleSpace.Local
            ? Vector3.TransformNormal(EmitterVelocityNow, WorldToSpace(PlaceOfSpace(out _)))
            : default;

    /// <summary>From the emitter's own space to that in which the particles live.</summary>
    (Vector3 Position, Vector3 Velocity) ToSpace(ParticleEffect effect, in Matrix4x4 place, Vector3 position, Vector3 velocity)
    {
        float factor = effect.Scaling == ParticleScaling.All ? 1 : ScaleNow(effect) / ScaleOf(place);
        bool scalesPlaces = effect.Scaling != ParticleScaling.Shape;
        if (effect.Space == ParticleSpace.Local)
        {
            if (!scalesPlaces) position /= factor;
            bool isElsewhere = place.Translation != Owner.Position;
            return (
                isElsewhere ? position + Vector3.Transform(place.Translation, WorldToSpace(PlaceOfSpace(out _))) : position,
                velocity);
        }

        position = Vector3.Transform(scalesPlaces ? position * factor : position, place);
        velocity = Vector3.TransformNormal(velocity, place) * factor;
        if (effect.Space == ParticleSpace.World || Anchor == null) return (position, velocity);
        var toAnchor = Anchor.WorldToLocal;
        return (Vector3.Transform(position, toAnchor), Vector3.TransformNormal(velocity, toAnchor));
    }

    float LifetimeFactor(ParticleEffect effect)
    {
        if (effect.LifetimeBySpeed == null) return 1;
        var speeds = effect.EmitterSpeeds;
        float speed = (EmitterVelocityNow.Length() - speeds.X) / MathF.Max(speeds.Y - speeds.X, 1e-6f);
        return effect.LifetimeBySpeed.Evaluate(Math.Clamp(speed, 0, 1), m_random.Value);
    }

    float At(MinMaxCurve? curve, float time, float otherwise) => curve == null ? otherwise : curve.Evaluate(time, m_random.Value);

    /// <summary>How large a particle of size 1 is.</summary>
    float ScaleNow(ParticleEffect effect) => effect.Scaling switch
    {
        ParticleScaling.All => ScaleOf(Owner.LocalToWorld),
        ParticleScaling.Own => Owner.LocalScale.X,
        _ => 1,
    };

    static float ScaleOf(in Matrix4x4 place) => MathF.Max(new Vector3(place.M11, place.M12, place.M13).Length(), 1e-6f);
}
