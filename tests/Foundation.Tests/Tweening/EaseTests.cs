using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

public sealed class EaseTests
{
    const float Elastic = 1 / 2048f;

    [Theory]
    [InlineData(JTEase.Linear, 0.3f, 0.3f)]
    [InlineData(JTEase.Linear, -1, 0)]
    [InlineData(JTEase.Linear, 2, 1)]
    [InlineData(JTEase.InQuad, 0.2f, 0.04f)]
    [InlineData(JTEase.OutQuint, 0.2f, 0.67232f)]
    [InlineData(JTEase.InOutCubic, 0.8f, 0.968f)]
    [InlineData(JTEase.OutBack, 0.6f, 1.099352f)]
    [InlineData(JTEase.InOutBack, 0.2f, -0.122876f)]
    [InlineData(JTEase.InElastic, 0, -Elastic)]
    [InlineData(JTEase.OutElastic, 1, 1 + Elastic)]
    [InlineData(JTEase.InOutElastic, 0.4f, -0.11746f)]
    [InlineData(JTEase.OutBounce, 0.4f, 0.91f)]
    [InlineData(JTEase.InOutSine, 0.2f, 0.0954915f)]
    [InlineData(JTEase.Pow_1_3, 0.4f, 0.303863f)]
    [InlineData(JTEase.LoopBackQuad, 0.2f, 0.64f)]
    [InlineData(JTEase.LoopBackQuad, 1, 0)]
    [InlineData(JTEase.OutInQuad, 0.2f, 0.32f)]
    [InlineData(JTEase.InExpo, 0.8f, 0.25f)]
    [InlineData(JTEase.OutExpo, 0, 0)]
    [InlineData(JTEase.OutInExpo, 0.8f, 0.53125f)]
    [InlineData(JTEase.SmoothStep, 0.2f, 0.104f)]
    public void Eases_have_their_shapes(JTEase ease, float t, float expected) =>
        Assert.Equal(expected, JTNativeEaseFunctions.Evaluate(ease, t), 1e-5f);

    /// <summary>Only custom eases are mirrored in time; the built-in ones are turned upside down as well.</summary>
    [Fact]
    public void The_reverse_of_an_ease_plays_it_backwards()
    {
        foreach (var ease in Enum.GetValues<JTEase>())
        {
            var reverse = JTNativeEaseFunctions.GetReversedEase(ease);
            Assert.Equal(ease, JTNativeEaseFunctions.GetReversedEase(reverse));
            if (ease is JTEase.Pow_1_3 or JTEase.LoopBackQuad) continue;
            Assert.Equal(1 - JTNativeEaseFunctions.Evaluate(ease, 0.2f), JTNativeEaseFunctions.Evaluate(reverse, 0.8f), 1e-5f);
        }

        var custom = DataAsset.Create<CustomEaseAsset>();
        custom.Curve = Curve.Straight((0, 0), (0.5f, 2), (1, 1));
        JTEase forward = custom.Handle, backward = JTNativeEaseFunctions.GetReversedEase(forward);
        Assert.Equal(forward, custom.Handle.ToEase());
        Assert.Equal(forward, JTNativeEaseFunctions.GetReversedEase(backward));
        Assert.Equal(0.8f, JTNativeEaseFunctions.Evaluate(forward, 0.2f), 1e-3f);

        // A yoyo swaps its ends: it must set out from where it stands, and pass the same places.
        Assert.Equal(0, JTNativeEaseFunctions.Evaluate(backward, 0), 1e-3f);
        Assert.Equal(1 - 0.8f, JTNativeEaseFunctions.Evaluate(backward, 0.8f), 1e-3f);
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1_000_000)]
    public void An_ease_that_does_not_exist_is_refused(int ease) => Assert.Throws<ArgumentOutOfRangeException>(
        () => TweenUtility.AnimateValue(default, default, 1, (JTEase)ease, default, static (in _, in _, _, _) => { }));

    [Theory]
    [InlineData(1, 4, 0.5f, 2)]
    [InlineData(-1, -4, 0.5f, -2)]
    [InlineData(1, 4, 1.5f, 4)]  // never beyond
    [InlineData(0, 1, 1, 1)]
    public void Scales_grow_by_equal_factors(float from, float to, float t, float expected) => Assert.Equal(
        expected, JTNativeInterpolationFunctions.Interpolate(new Vector4(from), new Vector4(to), t, JTInterpolation.Gerp).X, 1e-4f);

    [Theory]
    [InlineData(JTInterpolation.Gerp, -1, true)]
    [InlineData(JTInterpolation.Gerp, 0, false)]
    [InlineData(JTInterpolation.Lerp, -1, false)]
    public void Equal_factors_lead_to_no_other_sign(JTInterpolation interpolation, float to, bool isRefused)
    {
        var error = Record.Exception(
            () => JTNativeInterpolationFunctions.ValidateInterpolation(interpolation, Vector4.One, new Vector4(1, 1, 1, to)));
        Assert.Equal(isRefused, error is ArgumentException);
    }

    [Fact]
    public void Rotations_take_the_shorter_way()
    {
        var from = Angles.FromEuler(0, 0, 10).AsVector4();
        var to = -Angles.FromEuler(0, 0, 70).AsVector4();
        Assert.Equal(30, Angles.ToEuler(JTNativeInterpolationFunctions.Slerp(from, to, 1 / 3f).AsQuaternion()).Z, 1e-3f);
        Assert.Equal(from, JTNativeInterpolationFunctions.Slerp(from, -from, 0.7f));
    }
}
