using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Moves the spawn position along an arc, a radius or the parts of a mesh.</summary>
public sealed class ParticleSweep
{
    /// <summary>Added to a share before it is rounded down, so that one that lies exactly on a step counts as that step.</summary>
    internal const float RoundingTolerance = 1e-6f;

    /// <summary>Samples from which the mean of a changing speed is taken.</summary>
    const int SpeedSamples = 16;

    [Authored] public ParticleSweepMode Mode { get; set; } = ParticleSweepMode.Round;

    /// <summary>Full sweeps a second. A curve runs over each round of the effect.</summary>
    [Authored] public MinMaxCurve Speed { get; set; } = 1;

    /// <summary>Births only at whole multiples of this share of a sweep; 0 for anywhere.</summary>
    [Authored] public float Step { get; set; }

    /// <summary>From 0 to 1 along the sweep.</summary>
    internal float At(Rng random, in ParticleBirth birth)
    {
        float along = Mode switch
        {
            ParticleSweepMode.Round => Fraction(Travelled(random, birth)),
            ParticleSweepMode.BackAndForth => MathF.Abs(MathF.IEEERemainder(Travelled(random, birth), 2)),
            ParticleSweepMode.Even => birth.Share,
            _ => random.Value,
        };
        return Step > 0 ? MathF.Floor((along + RoundingTolerance) / Step) * Step : along;
    }

    static float Fraction(float ways) => ways - MathF.Floor(ways);

    float Travelled(Rng random, in ParticleBirth birth)
    {
        float bound = Speed.Mode is MinMaxMode.TwoConstants or MinMaxMode.TwoCurves ? random.Value : 1;
        if (Speed.Mode is MinMaxMode.Constant or MinMaxMode.TwoConstants || birth.Duration <= 0)
            return birth.Time * Speed.Evaluate(0, bound);
        float rounds = MathF.Floor(birth.Time / birth.Duration), rest = birth.Time / birth.Duration - rounds;
        return (rounds * MeanSpeed(1, bound) + rest * MeanSpeed(rest, bound)) * birth.Duration;
    }

    float MeanSpeed(float until, float bound)
    {
        float sum = 0;
        for (int i = 0; i < SpeedSamples; i++) sum += Speed.Evaluate(until * (i + 0.5f) / SpeedSamples, bound);
        return sum / SpeedSamples;
    }
}

/// <summary>How spawn positions are spread over a <see cref="ParticleSweep"/>.</summary>
public enum ParticleSweepMode
{
    Random,

    /// <summary>From the start to the end, then again from the start.</summary>
    Round,

    BackAndForth,

    /// <summary>The particles of one moment at equal distances.</summary>
    Even,
}
