using Core.Gameplay;

namespace Game.Tests.World.Machines;

public sealed class WreckingBallTests : AttemptTest
{
    [Fact]
    public void A_wrecking_ball_hangs_still_until_a_shot_strikes_it()
    {
        Play("""
            {"Id": "WreckingBall", "Position": {"x": 0, "y": 15, "z": 0}, "Custom": {"rest": {"x": -6, "y": -4, "z": 0},
              "ballScale": 2.4, "ballMass": 60, "count": 8}}
            """);
        var machine = Scenes.FindComponents<WreckingBall>().Single(static ball => ball.Owner.Scene!.Name == "Gameplay");
        var ball = machine.Owner.Find("Ball")!;
        var rest = ball.Position;
        RunSeconds(1);
        Assert.Equal(rest, ball.Position);
        Assert.True(BallController.Instance!.LaunchCurrentBall(rest));
        RunSeconds(1.2);
        Assert.True(machine.Released);
        Assert.True(ball.Position.X > 0, $"The ball should have swung through, but is at {ball.Position}.");
    }
}
