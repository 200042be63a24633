using Engine.Maths;
using Engine.Objects;

namespace Foundation.ParticleEffects;

/// <summary>Emits many particles at once.</summary>
public sealed class Burst
{
    const float ShortestInterval = 0.001f;

    /// <summary>Seconds from the start of the playing; it doesn't begin anew with each round.</summary>
    [Authored] public float Time { get; set; }

    [Authored] public MinMaxCurve Count { get; set; } = 10;

    /// <summary>How often it happens at most; 0 for as long as the effect plays.</summary>
    [Authored] public int Cycles { get; set; } = 1;

    /// <summary>Seconds between two cycles; 0 for a single one.</summary>
    [Authored] public float RepeatInterval { get; set; }

    /// <summary>How often it is due from one time up to, but without, another.</summary>
    internal int CyclesWithin(float from, float to) => CyclesBefore(to) - CyclesBefore(from);

    int CyclesBefore(float time)
    {
        if (time <= Time) return 0;
        if (RepeatInterval <= 0) return 1;
        int count = (int)MathF.Ceiling((time - Time) / MathF.Max(RepeatInterval, ShortestInterval));
        return Cycles > 0 ? Math.Min(count, Cycles) : count;
    }
}
