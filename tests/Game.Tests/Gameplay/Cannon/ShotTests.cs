using System.Numerics;

namespace Game.Tests.Gameplay.Cannon;

public sealed class ShotTests : CannonTest
{
    [Theory]
    [InlineData(0, 8, 0)]
    [InlineData(-6, 3, 2)]
    [InlineData(7, 12, -1)]
    public void A_ball_flies_through_the_point_that_it_was_sent_to(float x, float y, float z)
    {
        var target = new Vector3(x, y, z);
        var ball = ShootAt(target);
        float nearest = float.MaxValue;
        while (ball.Position.Z < z + 2)
        {
            var before = ball.Position;
            RunFrames(1);
            nearest = MathF.Min(nearest, DistanceToWay(target, before, ball.Position));
        }

        Assert.True(nearest < 0.1f, $"missed by {nearest}");
    }

    static float DistanceToWay(Vector3 point, Vector3 from, Vector3 to)
    {
        var way = to - from;
        float share = Math.Clamp(Vector3.Dot(point - from, way) / MathF.Max(way.LengthSquared(), 1e-6f), 0, 1);
        return Vector3.Distance(point, from + way * share);
    }
}
