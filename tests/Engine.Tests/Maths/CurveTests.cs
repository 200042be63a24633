using Engine.Maths;

namespace Engine.Tests.Maths;

public sealed class CurveTests
{
    public static TheoryData<Curve, float, float> Points => new()
    {
        { Curve.EaseInOut(0, 1, 1, 0), 0.25f, 1 - 0.15625f },
        { Curve.Straight((1, 0), (0, 1), (3, 4)), 2, 2 },
        { Curve.Straight(0, 1, 1, 0.5f), -7, 1 },               // the ends are held
        { Curve.Straight(0, 1, 1, 0.5f), 7, 0.5f },
        { new Curve(new(0, 0, 0), new(1, 1, 2.5f)), 0.5f, 0.1875f }, // 0.5 t² + 0.5 t³
        { new Curve(new(0, 5, 0, float.PositiveInfinity), new(1, 9)), 0.99f, 5 },
        { new Curve(new(0, 5, 0, float.PositiveInfinity), new(1, 9)), 1, 9 },
        { Curve.Smooth((0, 0), (1, 1), (2, 2)), 1.3f, 1.3f },
        { Curve.Smooth((0, 1), (0.8f, 0.15f), (1, 0)), 0.8f, 0.15f },
        { new Curve(new CurveKey(0, 1), new CurveKey(0, 2), new CurveKey(1, 2)), 0.5f, 2 }, // a jump: two keys at one time
        { Curve.Constant(3), float.NaN, 3 },
        { new Curve(), 1, 0 },
    };

    [Theory]
    [MemberData(nameof(Points))]
    public void A_curve_passes_through_its_keys_by_their_tangents(Curve curve, float time, float value) =>
        Assert.Equal(value, curve.Evaluate(time), 1e-5f);
}
