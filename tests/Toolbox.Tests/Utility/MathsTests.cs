/*
 * Pins down the exact results of rounding and seeded noise, so that a change in either shows up.
 */
namespace Toolbox.Tests.Utility;

public sealed class MathsTests
{
    [Fact]
    public void Rounding_follows_the_rules_that_stored_values_were_made_with()
    {
        // FloorToInt cuts towards zero here: -1.5 gives -1, where Math.Floor gives -2.
        Assert.Equal((-1, -1, 2), (FMath.FloorToInt(-1.5f), FMath.CeilToInt(-1.5), FMath.CeilToInt(1.2)));
        // Halves go away from zero, unlike the default of Math.Round, which turns 2.5 into 2.
        Assert.Equal((3, -3), (FMath.RoundToInt(2.5f), FMath.RoundToInt(-2.5f)));
        Assert.Equal(-0.25f, FMath.Frac(-1.25f));
        // The sign is not counted, and long.MinValue cannot be negated without overflow.
        Assert.Equal(19, long.MinValue.GetDigitCount());
    }

    [Fact]
    public void Noise_is_the_same_for_the_same_seed_and_fills_its_range()
    {
        var noise = new Perlin(7, octaves: 3);
        Assert.Equal(15, noise.Evaluate(4, -9, 10, 20));
        // Both start at the opposite end, so the first sample replaces them.
        float lowest = 20, highest = 10;
        for (int i = 0; i < 2000; i++)
        {
            float value = noise.Evaluate(i * 0.37f, -i * 0.11f, 10, 20);
            Assert.Equal(value, new Perlin(7, 3).Evaluate(i * 0.37f, -i * 0.11f, 10, 20));
            (lowest, highest) = (Math.Min(lowest, value), Math.Max(highest, value));
        }
        Assert.InRange(lowest, 10, 13);
        Assert.InRange(highest, 17, 20);
        Assert.NotEqual(noise.Evaluate(0.5f, 0.3f, 0, 1), new Perlin(8, 3).Evaluate(0.5f, 0.3f, 0, 1));
    }
}
