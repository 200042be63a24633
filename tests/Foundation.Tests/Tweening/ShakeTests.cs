/*
 * Checks movements that swing around a start value and return to it: shakes of position and
 * rotation, the shake data by itself, and squash and stretch. The object tests sample after each
 * frame, keep the largest deviation seen, and compare the final state with the start. They run 33
 * frames of 1/32 second, one more than a second holds, so that the end is surely reached.
 */
using System.Numerics;
using Engine.Objects;
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

public sealed class ShakeTests : TweenTest
{
    readonly SceneObject m_object;

    public ShakeTests() =>
        m_object = new SceneObject("Toy") { LocalPosition = Vector3.One, LocalEulerAngles = new Vector3(30, 40, 50) };

    [Fact]
    public void A_shaken_object_comes_back_to_its_place()
    {
        var rotation = m_object.LocalRotation;
        m_object.JTShakeLocalPosition(new Vector3(1, 2, 0), 0.1f, 1, JTEase.Linear, JTEase.LoopBackQuad, randomization: 0);
        m_object.JTShakeLocalRotation(new Vector3(10, 10, 0), 0.1f, 1, JTEase.Linear, JTEase.LoopBackQuad);
        // The dot product of two equal unit quaternions is 1 and shrinks as they turn apart, so
        // the smallest value marks the furthest turn.
        float furthest = 0, turned = 1;
        for (int i = 0; i < 33; i++)
        {
            RunFrames(1);
            var offset = m_object.LocalPosition - Vector3.One;
            Assert.True(MathF.Abs(offset.X) <= 1 && MathF.Abs(offset.Y) <= 2 && offset.Z == 0);
            furthest = MathF.Max(furthest, MathF.Abs(offset.X));
            // The absolute value is needed because a quaternion and its negative describe the same
            // rotation.
            turned = MathF.Min(turned, MathF.Abs(Quaternion.Dot(rotation, m_object.LocalRotation)));
        }

        Assert.InRange(furthest, 0.5f, 1);
        Assert.InRange(turned, 0.98f, 0.9999f);
        Assert.True(Vector3.Distance(Vector3.One, m_object.LocalPosition) < 1e-4f);
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(rotation, m_object.LocalRotation)), 1e-5f);
    }

    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(0.6f, 0, 0.3f)]
    public void A_throw_ends_near_one_of_the_extremes(float randomization, float nearest, float furthest)
    {
        var shake = new TweenShakeData(
            Vector4.Zero, Vector4.One, randomization, 10, JTEase.Linear, JTEase.OutExpo, JTInterpolation.Lerp, 7);
        var ends = Enumerable.Range(5, 5).Select(i => shake.Evaluate(i / 10f))
            .SelectMany(static v => new[] { v.X, v.Y, v.Z, v.W }).ToArray();
        // Measures the distance to the nearer of 0 and 1. With a randomization of 0.6 an end may
        // lie up to 0.3 inside, half of that value; with 0 it must sit on an extreme, apart from
        // the tolerance.
        Assert.All(ends, end => Assert.InRange(MathF.Min(end, 1 - end), nearest - 0.02f, furthest + 0.02f));
        // Together with the next check this shows that the throws go to both sides.
        Assert.Contains(ends, static end => end < 0.5f);
        Assert.Contains(ends, static end => end > 0.5f);
    }

    [Fact]
    public void Squash_and_stretch_keeps_the_area_and_ends_as_it_began()
    {
        m_object.LocalScale = new Vector3(2, 1, 1);
        m_object.JTSquashAndStretch(0.2f, 20, 1);
        float widest = 0;
        for (int i = 0; i < 33; i++)
        {
            RunFrames(1);
            // The start scale 2 by 1 has an area of 2, so at a width of 2.4, the start plus 20
            // percent, the height must be about 0.83.
            Assert.Equal(2, m_object.LocalScale.X * m_object.LocalScale.Y, 1e-3f);
            widest = MathF.Max(widest, m_object.LocalScale.X);
        }

        Assert.InRange(widest, 2.2f, 2.4f);
        Assert.Equal(2, m_object.LocalScale.X, 1e-3f);
    }
}
