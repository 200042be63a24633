using System.Numerics;
using Foundation.Curves;

namespace Toolbox.Tests.Curves;

public sealed class BezierCurveTests : RuntimeTest
{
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
