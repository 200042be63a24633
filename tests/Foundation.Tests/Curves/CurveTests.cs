using System.Numerics;
using Engine.Objects;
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
        for (int i = 1; i <= 20; i++)
            Assert.InRange(
                Vector3.Distance(path.Evaluate((i - 1) / 20f), path.Evaluate(i / 20f)), 0.9f * expected, 1.0001f * expected);
    }

    [Fact]
    public void A_curve_is_travelled_by_its_length_not_by_its_tangents()
    {
        var curve = CreateCurve();
        AssertNear(new Vector3(4, 0, 0), BezierUtility.Evaluate(curve, 0.5f));
        AssertNear(new Vector3(1, 0, 0), BezierUtility.Evaluate(curve, 0.125f));
        AssertNear(new Vector3(8, 0, 0), BezierUtility.Evaluate(curve, 1));

        curve.InsertPoint(1, BezierUtility.RemapT(curve.Points[0], curve.Points[1], 0.5f));
        AssertNear(new Vector3(2, 0, 0), curve.Points[1].Position);
        AssertNear(new Vector3(0.5f, 0, 0), curve.Points[1].OutTangent);
    }

    [Theory]
    [InlineData(LoopMode.Once, 1, 8)]
    [InlineData(LoopMode.LoopContinuous, 1.25f, 2)]
    [InlineData(LoopMode.PingPong, 1.25f, 6)]
    public void An_object_follows_its_curve(LoopMode loopMode, float seconds, float expectedX)
    {
        var template = SceneObject.CreateTemplate("Mover").Add<BezierCurveAnimator>();
        (template.Curve, template.LoopMode) = (CreateCurve(), loopMode);
        var animator = template.Clone();
        Play(seconds);
        Assert.InRange(animator.Owner.Position.X, expectedX - 0.3f, expectedX + 0.3f);
        Play(0.1f);
        Assert.Equal(loopMode != LoopMode.Once, animator.IsPlaying);
    }

    /// <summary>A straight line of length 8 whose tangents are uneven.</summary>
    static BezierCurve CreateCurve()
    {
        var curve = new SceneObject("Curve").Add<BezierCurve>();
        curve.Points =
        [
            new BezierPoint { OutTangent = new Vector3(0.5f, 0, 0) },
            new BezierPoint
            {
                Position = new Vector3(4, 0, 0), InTangent = new Vector3(-3, 0, 0), OutTangent = new Vector3(1, 0, 0)
            },
            new BezierPoint { Position = new Vector3(8, 0, 0) },
        ];
        return curve;
    }

    static void AssertNear(Vector3 expected, Vector3 actual) => Assert.InRange(Vector3.Distance(expected, actual), 0, 0.05f);
}
