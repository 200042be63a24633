using System.Numerics;

namespace Game.Tests.Boosters;

public sealed class BigBallTests : BoosterTest
{
    [Fact]
    public void Sent_to_the_foot_of_a_toy_it_passes_over_the_tables_edge()
    {
        PlayOnTable();
        Manager.Toggle(Named("BigBall"));
        RunSeconds(0.7);
        Assert.True(Cannon.LaunchCurrentBall(new Vector3(-2, 3.5f, -1.5f)));
        RunSeconds(1);
        Assert.Equal(1, Controller.LevelObstaclesLeft);
    }
}
