using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Engine.Drawing;

/// <summary>Loops, emission rates and bursts.</summary>
public sealed partial class ParticleSystem
{
    Particle[] m_particles = [];
    int m_count;
    Rng m_random = Rng.Shared;

    /// <summary>Seconds since the first round began; below 0 during the delay.</summary>
    float m_time;

    bool m_hasStopped;
    float m_rateDebt, m_distanceDebt;
    Vector3 m_lastPlace;
    Vector3 m_seenVelocity;

    Vector3 EmitterVelocityNow => EmitterVelocity ?? m_effect!.EmitterVelocityMode switch
    {
        EmitterVelocityMode.Custom => m_effect.EmitterVelocity,
        EmitterVelocityMode.Rigidbody when Owner.GetAbove<Rigidbody>() is var body && body != null => body.Velocity,
        _ => m_seenVelocity,
    };

    internal void Advance()
    {
        if (!IsPlaying || IsPaused || m_effect == null) return;
        float seconds = m_effect.UnscaledTime ? Time.UnscaledDelta : Time.Delta;
        if (!WaitsUnseen(m_effect, seconds)) Advance(seconds);
    }

    /// <summary>How far a round has come, from 0 to 1.</summary>
    static float RoundAt(ParticleEffect effect, float time) =>
        effect.Duration <= 0 ? 0 : !effect.Loop && time >= effect.Duration ? 1 : time % effect.Duration / effect.Duration;

    void PlayAlone()
    {
        if (!Owner.IsActive || m_effect == null) return;
        if (IsPaused)
        {
            IsPaused = false;
            return;
        }

        if (IsEmitting) return;
        IsPlaying = true;
        m_hasStopped = false;
        m_random = m_effect.Seed != 0 ? new Rng((ulong)m_effect.Seed) : Rng.Shared;
        float delay = m_effect.Delay.Evaluate(0, m_random.Value);
        bool isPrewarmed = m_effect.Prewarm && m_effect.Loop;
        m_time = isPrewarmed ? 0 : -delay;
        (m_lastFrameInView, m_missedSeconds) = (CameraLoop.Frame, 0);
        m_lastPlace = Owner.Position;
        (m_rateDebt, m_distanceDebt) = (0, 0);
        if (isPrewarmed) Simulate(m_effect.Duration, withChildren: false);
    }

    void StopAlone(bool clear)
    {
        m_hasStopped = true;
        if (!clear) return;
        m_count = m_oldest = 0;
        IsPlaying = IsPaused = false;
    }

    /// <summary>Starts simulating particles that were emitted while the system wasn't playing.</summary>
    void Awaken()
    {
        if (IsPlaying) return;
        IsPlaying = m_hasStopped = true;
    }

    void Advance(float seconds)
    {
        var effect = m_effect!;
        seconds *= effect.TimeFactor;
        if (seconds <= 0) return;
        m_seenVelocity = (Owner.Position - m_lastPlace) / seconds;
        MoveParticles(effect, seconds);
        if (!m_hasStopped) EmitDuring(effect, seconds);
        m_lastPlace = Owner.Position;
        if (IsPlaying && m_hasStopped && m_count == 0) Finish(effect);
    }

    void EmitDuring(ParticleEffect effect, float seconds)
    {
        float from = m_time, to = m_time += seconds;
        if (to < 0) return;
        float end = effect.Loop ? float.PositiveInfinity : effect.Duration;
        from = MathF.Max(from, 0);
        if (effect.Emission.Enabled && from < end)
        {
            EmitSteadily(effect, MathF.Min(to, end) - from);
            foreach (var burst in effect.Emission.Bursts) EmitBurst(effect, burst, from, MathF.Min(to, end));
        }

        if (to >= end) m_hasStopped = true;
    }

    void EmitSteadily(ParticleEffect effect, float seconds)
    {
        float round = RoundAt(effect, m_time);
        m_rateDebt += effect.Emission.Rate.Evaluate(round, m_random.Value) * effect.Emission.RateFactor * seconds;
        float way = Vector3.Distance(Owner.Position, m_lastPlace);
        m_distanceDebt += effect.Emission.RateOverDistance.Evaluate(round, m_random.Value) * effect.Emission.DistanceFactor * way;

        int count = (int)m_rateDebt + (int)m_distanceDebt;
        m_rateDebt -= (int)m_rateDebt;
        m_distanceDebt -= (int)m_distanceDebt;
        var place = Owner.LocalToWorld;
        for (int i = 0; i < count && !IsFull(effect); i++)
        {
            // Spread over the frame, in time and along the emitter's way.
            float ago = (i + 0.5f) / count;
            if (effect.Space != ParticleSpace.Local) place.Translation = Vector3.Lerp(Owner.Position, m_lastPlace, ago);
            Spawn(effect, place, ago * seconds, ago);
        }
    }

    /// <summary>The time runs on through all rounds.</summary>
    void EmitBurst(ParticleEffect effect, ParticleBurst burst, float from, float to)
    {
        for (int round = (int)(from / effect.Duration); round * effect.Duration < to; round++)
        {
            float start = round * effect.Duration;
            for (int cycle = 0; burst.Cycles == 0 || cycle < burst.Cycles; cycle++)
            {
                float at = burst.Time + cycle * MathF.Max(burst.Interval, 0.001f);
                if (at >= effect.Duration || start + at >= to) break;
                if (start + at < from || m_random.Value > burst.Probability) continue;
                int count = (int)MathF.Round(burst.Count.Evaluate(at / effect.Duration, m_random.Value));
                for (int i = 0; i < count; i++) Spawn(effect, Owner.LocalToWorld, to - start - at, i / (float)count);
            }
        }
    }

    void Finish(ParticleEffect effect)
    {
        IsPlaying = false;
        Finished?.Invoke();
        if (effect.StopAction == ParticleStopAction.None || IsAlive()) return;
        if (effect.StopAction == ParticleStopAction.Destroy) Owner.Destroy();
        else Owner.SetActive(false);
    }
}
