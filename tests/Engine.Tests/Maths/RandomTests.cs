using System.Numerics;
using Engine.Maths;

namespace Engine.Tests.Maths;

public sealed class RandomTests
{
    [Fact]
    public void Whole_numbers_never_reach_the_upper_end_and_are_spread_evenly()
    {
        var rng = new Rng(7);
        int[] counts = new int[5];
        for (int i = 0; i < 10_000; i++) counts[rng.Range(-2, 3) + 2]++;
        Assert.All(counts, count => Assert.InRange(count, 1850, 2150));
        Assert.Equal(4, rng.Range(4, 4));
        Assert.InRange(rng.Range(int.MinValue, int.MaxValue), int.MinValue, int.MaxValue - 1);
    }

    [Fact]
    public void Points_and_directions_keep_their_length_and_favour_no_side()
    {
        var rng = new Rng(7);
        var (disc, ball) = (Vector2.Zero, Vector3.Zero);
        for (int i = 0; i < 10_000; i++)
        {
            Assert.Equal(1, rng.OnCircle().Length(), 1e-5f);
            Assert.Equal(1, rng.OnSphere().Length(), 1e-5f);
            var (inCircle, inSphere) = (rng.InCircle(), rng.InSphere());
            Assert.True(inCircle.Length() <= 1.00001f && inSphere.Length() <= 1.00001f);
            disc += inCircle;
            ball += inSphere;
        }

        Assert.True(disc.Length() / 10_000 < 0.02f && ball.Length() / 10_000 < 0.02f);
    }

    [Fact]
    public void Noise_is_smooth_stays_in_range_and_uses_most_of_it()
    {
        float lowest = 1, highest = 0;
        for (float x = -300; x < 300; x += 0.37f)
        {
            float value = Noise.Perlin(x, x * 0.7f);
            Assert.Equal(value, Noise.Perlin(x + 0.0001f, x * 0.7f), 0.001f);
            (lowest, highest) = (Math.Min(lowest, value), Math.Max(highest, value));
        }

        Assert.InRange(lowest, 0, 0.2f);
        Assert.InRange(highest, 0.8f, 1);
        Assert.Equal(0.5f, Noise.Perlin(-3, 12));
    }
}
