using Engine.Maths;

namespace Foundation;

/// <summary>Uniform samples from the game's shared random generator, for shuffles and weighted choices.</summary>
public static class RandomCache
{
    /// <summary>From 0 to below 1.</summary>
    public static double NextDouble() => Rng.Shared.Below(int.MaxValue) / (double)int.MaxValue;

    public static float Next() => (float)NextDouble();

    public static float Next(float min, float max) => min + (max - min) * Next();

    /// <summary>The upper bound is exclusive.</summary>
    public static int Next(int min, int max) => min + (int)(NextDouble() * (max - min));
}
