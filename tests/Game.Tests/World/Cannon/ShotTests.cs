using System.Numerics;
using Engine.Dynamics;
using Engine.Input;

namespace Game.Tests.World.Cannon;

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

    [Fact]
    public void A_target_right_above_is_shot_at_straight_up()
    {
        var start = new Vector3(1, 2, 3);
        Assert.Equal(
            new Vector3(0, Cannon.InitialSpeed, 0), Cannon.ComputeLaunchVelocity(start, start + new Vector3(0.0005f, 9, 0)));
    }

    [Fact]
    public void A_tap_shoots_once_and_loads_the_next_ball()
    {
        AddCamera();
        var first = Cannon.LoadedBall;
        Touch(InputKind.TouchBegan, 540, 1200);
        Touch(InputKind.TouchEnded, 540, 1200);
        Assert.False(first!.Get<Rigidbody>()!.IsKinematic);
        Assert.True(Cannon.HasReadyBall);
        Assert.NotSame(first, Cannon.LoadedBall);
    }

    [Theory]
    [InlineData(15, 545, 1)]     // a slow double click
    [InlineData(15, 640, 2)]
    [InlineData(20, 545, 2)]
    public void The_second_click_of_a_double_click_shoots_nothing(int framesBetween, float x, int shots)
    {
        AddCamera();
        int shot = 0;
        foreach (float place in new[] { 540, x })
        {
            var ball = Cannon.LoadedBall;
            Touch(InputKind.TouchBegan, place, 1200);
            Touch(InputKind.TouchEnded, place, 1200);
            if (ball != Cannon.LoadedBall) shot++;
            RunFrames(framesBetween);
        }

        Assert.Equal(shots, shot);
    }

    [Theory]
    [InlineData(InputKind.TouchCancelled, 1200)]
    [InlineData(InputKind.TouchEnded, 300)]       // below the playfield
    public void Some_touches_shoot_nothing(InputKind end, float y)
    {
        AddCamera();
        var ball = Cannon.LoadedBall;
        Touch(InputKind.TouchBegan, 540, 1200);
        Touch(InputKind.TouchMoved, 540, y);
        Touch(end, 540, y);
        Assert.Same(ball, Cannon.LoadedBall);
    }

    [Fact]
    public void The_tap_that_opened_the_level_shoots_nothing()
    {
        AddCamera();
        Cannon.ResetEverything();
        var ball = Cannon.LoadedBall;
        Touch(InputKind.TouchBegan, 540, 1200);
        Touch(InputKind.TouchEnded, 540, 1200);
        Assert.Same(ball, Cannon.LoadedBall);
        RunFrames(16);
        Assert.True(Cannon.CanShoot);
    }

    [Theory]
    [InlineData(false)]     // while the next tables arrive
    [InlineData(true)]      // while the cannon is changed
    public void A_finger_that_went_down_too_early_shoots_when_it_is_lifted(bool isEnabled)
    {
        AddCamera();
        Cannon.SetEnabled(isEnabled);
        Cannon.HoldAim(0.1f);
        var ball = Cannon.LoadedBall;
        Touch(InputKind.TouchBegan, 540, 1200);
        Touch(InputKind.TouchEnded, 540, 1200);
        Assert.Same(ball, Cannon.LoadedBall);

        Touch(InputKind.TouchBegan, 540, 1200);
        Cannon.SetEnabled(true);
        RunFrames(10);
        Assert.NotNull(Cannon.AimTarget);
        Touch(InputKind.TouchEnded, 540, 1200);
        Assert.NotSame(ball, Cannon.LoadedBall);
    }

    [Fact]
    public void The_cannon_follows_the_finger_but_never_looks_back()
    {
        AddCamera();
        Touch(InputKind.TouchBegan, 900, 1200);
        RunFrames(30);
        Assert.InRange(Cannon.Cannon!.Forward.X, 0.2f, 0.8f);
        var forward = Vector3.Transform(Vector3.UnitZ, Cannon.CannonAimRotation(new Vector3(9, 0, -1), 0));
        Assert.Equal(80, MathF.Atan2(forward.X, forward.Z) * 180 / MathF.PI, 0.01f);
    }

    [Fact]
    public void A_held_aim_is_never_shortened()
    {
        Cannon.HoldAim(0.5f);
        Cannon.HoldAim(0.3f);
        RunFrames(24);
        Assert.False(Cannon.CanShoot);
        RunFrames(8);
        Assert.True(Cannon.CanShoot);
    }

    static void Touch(InputKind kind, float x, float y)
    {
        PlayerInput.Report(new InputEvent(kind, Engine.Input.Touch.MouseId, new Vector2(x, y)));
        RunFrames(1);
    }

    static float DistanceToWay(Vector3 point, Vector3 from, Vector3 to)
    {
        var way = to - from;
        float share = Math.Clamp(Vector3.Dot(point - from, way) / MathF.Max(way.LengthSquared(), 1e-6f), 0, 1);
        return Vector3.Distance(point, from + way * share);
    }
}
