using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleSystems;

public static class ParticleSystemExtensions
{
    /// <summary>Whatever an effect asks for, no single moment is worth more particles.</summary>
    const int MaxBurst = 128;

    /// <summary>Sends as many particles as the effect's first burst has, from a point in the world, playing or not.</summary>
    /// <param name="color">In place of the effect's own.</param>
    /// <param name="random">Any number within the bounds of the burst, not the greatest.</param>
    /// <param name="seed">Tells the bursts of an effect with a seed apart; -1 for the effect's own.</param>
    public static void BurstAt(
        this ParticleSystem system, Vector3 position, Color? color = null, bool random = false, int seed = -1)
    {
        var effect = system.Effect;
        if (effect == null || effect.Emission.Bursts.Count == 0) return;
        int count = CountOf(effect.Emission.Bursts[0].Count, random);
        if (effect.Seed == 0)
        {
            system.EmitAt(position, count, color);
            return;
        }

        int first = effect.Seed + (seed == -1 ? 0 : seed);
        for (int i = 0; i < count; i++) system.EmitAt(position, 1, color, first + i);
    }

    static int CountOf(MinMaxCurve burst, bool random)
    {
        float count = burst.Evaluate(0.5f, random ? Rng.Shared.Value : 1);
        return float.IsFinite(count) ? (int)Math.Clamp(MathF.Round(count, MidpointRounding.AwayFromZero), 0, MaxBurst) : 0;
    }
}
