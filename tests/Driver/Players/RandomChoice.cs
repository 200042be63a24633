using Engine.Maths;

namespace Driver;

/// <summary>How the random players decide.</summary>
static class RandomChoice
{
    public static bool Chance(this Rng random, float share) => random.Value < share;

    public static T Any<T>(this Rng random, IReadOnlyList<T> choices) => choices[random.Below(choices.Count)];
}
