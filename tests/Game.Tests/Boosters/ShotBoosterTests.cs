using System.Numerics;
using Core.Gameplay;
using Engine.Dynamics;

namespace Game.Tests.Boosters;

public sealed class ShotBoosterTests : BoosterTest
{
    [Theory]
    [InlineData("BigBall", 5)]
    [InlineData("BigBall", 14)]     // the edge lies halfway
    [InlineData("Piercing", 5)]
    [InlineData("Piercing", 14)]
    public void Sent_to_the_foot_of_a_toy_it_passes_over_the_tables_edge(string name, int depth)
    {
        PlayOnDeepTable(depth);
        Manager.Toggle(Named(name));
        RunSeconds(0.7);
        Assert.True(Cannon.LaunchCurrentBall(new Vector3(-2, 3.1f, -1.1f)));
        RunSeconds(1.5);
        Assert.Equal(1, Controller.LevelObstaclesLeft);
    }

    [Fact]
    public void Sent_right_behind_a_tables_edge_it_is_as_fast_as_ever()
    {
        PlayOnTable();
        Manager.Toggle(Named("BigBall"));
        RunSeconds(0.7);
        Assert.True(Cannon.LaunchCurrentBall(new Vector3(2, 3.1f, -2.1f)));
        RunFrames(2);
        var velocity = Scenes.FindComponents<Ball>().Single(static ball => ball.IsInPlay).Owner.Get<Rigidbody>()!.Velocity;
        Assert.Equal(Cannon.InitialSpeed, new Vector2(velocity.X, velocity.Z).Length(), 1f);
    }
}
