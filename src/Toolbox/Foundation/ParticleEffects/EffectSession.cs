using System.Numerics;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>The emission state of one play of an effect, endless if the effect loops.</summary>
struct EffectSession(ParticleEffectTemplate template, in Matrix4x4 spawnTransform, in EffectModifiers modifiers)
{
    readonly float m_rand = Rng.Shared.Value;
    float m_spawnOvershoot;
    float m_firstRoundStart;

    /// <summary>Where the shot was fired; particles that come later start there, too.</summary>
    public Matrix4x4 SpawnTransform = spawnTransform;

    public readonly EffectModifiers Modifiers = modifiers;

    /// <summary>Seconds since the start.</summary>
    public float SessionTime { get; private set; }

    public readonly bool IsOver => !template.Looping && SessionTime >= template.Duration;

    /// <summary>How far the round or the shot has come, from 0 to 1.</summary>
    public readonly float NormalizedTime => Normalize(SessionTime);

    /// <summary>Begins a new round of a loop now. Bursts keep their schedule.</summary>
    public void RestartRound() => m_firstRoundStart = SessionTime;

    /// <summary>Moves on and returns the number of particles that are due.</summary>
    /// <param name="seconds">The length of the step.</param>
    /// <param name="isFull">There is no room for any; then they are not made up for later.</param>
    public int Advance(float seconds, bool isFull)
    {
        float from = SessionTime, to = SessionTime += seconds;
        if (isFull) return 0;
        if (!template.Looping) to = MathF.Min(to, template.Duration);
        float multiplier = Modifiers.EmissionMultiplier ?? 1, bursts = 0;
        foreach (var burst in template.Emission.Bursts)
        {
            int cycles = burst.CyclesWithin(from, to);
            if (cycles > 0) bursts += cycles * MathF.Round(burst.Count.Evaluate(Normalize(from), m_rand) * multiplier);
        }

        m_spawnOvershoot += template.BlittableData.RateOverTime.Evaluate(Normalize((from + to) / 2), m_rand)
            * multiplier * (to - from);
        float steady = MathF.Floor(m_spawnOvershoot);
        m_spawnOvershoot -= steady;
        return (int)(steady + bursts);
    }

    readonly float Normalize(float time)
    {
        if (template.Duration <= 0) return 1;
        float rounds = (time - m_firstRoundStart) / template.Duration;
        return template.Looping ? rounds - MathF.Floor(rounds) : MathF.Min(rounds, 1);
    }
}
