/*
 * Samples a spline and a tween path through the same three points, a stretch of length 1 followed
 * by one of length 3. The unequal lengths matter: they show whether samples are shared out by
 * stretch or by distance, and whether the path moves at an even pace.
 */
using System.Numerics;
using Foundation.Curves;
using Foundation.Tweening;
using Foundation.Unmanaged;

namespace Foundation.Tests.Curves;

public sealed class CurveTests : RuntimeTest
{
    static readonly Vector3[] s_points = [new(0, 0, 0), new(1, 0, 0), new(1, 3, 0)];

    [Theory]
    [InlineData(SampleDistributionMode.TreatEqual, false, 19)]      // 9 and, to the very end, 10
    [InlineData(SampleDistributionMode.DistanceBased, false, 19)]   // 4 for the short stretch, 15 for the long one
    [InlineData(SampleDistributionMode.TreatEqual, true, 16)]       // three stretches of 6
    public void A_spline_goes_through_its_points(SampleDistributionMode mode, bool closed, int count)
    {
        using var samples = CatmullRom.GenerateSamples(s_points, 20, Allocator.Temp, closed, mode);
        Assert.Equal(count, samples.Count);
        foreach (var point in s_points) Assert.Contains(samples.AsSpan().ToArray(), s => Vector3.Distance(s, point) < 0.02f);
    }

    [Fact]
    public void A_path_through_points_keeps_an_even_pace()
    {
        using var path = TweenPathUtility.GetPathFromPoints(s_points, 40);
        float expected = path.TotalLength / 20;
        // A straight line between two points of the path can't be longer than the path between
        // them, so the upper bound leaves room for rounding alone. The lower one allows for steps
        // that cut the bend.
        for (int i = 1; i <= 20; i++)
            Assert.InRange(
                Vector3.Distance(path.Evaluate((i - 1) / 20f), path.Evaluate(i / 20f)), 0.9f * expected, 1.0001f * expected);
    }
}
