using System.Numerics;
using Core.Gameplay;

namespace Game.Tests.World.Stages;

public sealed class TowingTests : EntityTest
{
    [Theory]
    [InlineData(0, 1, 2, 0)]       // the chain draws tight first
    [InlineData(0, 4, 2, 2)]       // then it pulls
    [InlineData(1, 4, 2, 4)]       // and at the end the stage has closed up
    [InlineData(0.5, 4, 0, 4)]     // a rigid one pulls at once
    public void A_towed_stage_follows_as_its_chain_allows(float time, float lead, float slack, float expected) =>
        Assert.Equal(expected, StageTrain.TowedDistance(time, lead, slack, 0.5f, 1), 0.001f);

    [Fact]
    public void A_chain_rests_until_a_wagon_moves_and_takes_jumps_as_a_whole()
    {
        var front = PlaceWagon(-15);
        var rear = PlaceWagon(0);
        var chain = WagonChain.Create(new SceneObject("Train"), "Chain", front, rear, MultiStageSettings.Current);
        var middle = chain.Owner.Child(5);
        var rest = middle.Position;
        Assert.InRange(rest.Y, 0.2f, 0.9f);
        RunFrames(30);
        Assert.Equal(rest, middle.Position);

        rear.Owner.Position += new Vector3(0.5f, 0, 0);
        RunFrames(1);
        Assert.NotEqual(rest, middle.Position);
        Assert.True(middle.Position.Y > rest.Y);

        front.Owner.Position += new Vector3(100, 0, 0);
        rear.Owner.Position += new Vector3(99.5f, 0, 0);
        RunFrames(600);
        Assert.Equal(0, Vector3.Distance(rest + new Vector3(100, 0, 0), middle.Position), 0.1f);
        var asleep = middle.Position;
        RunFrames(30);
        Assert.Equal(asleep, middle.Position);
    }

    [Fact]
    public void Wheels_roll_as_far_as_the_wagon_goes_but_not_when_it_is_put_elsewhere()
    {
        var wagon = PlaceWagon(0);
        var wheel = wagon.Owner.FindBelow("Wheel1")!;
        RunFrames(2);
        wagon.Owner.Position = new Vector3(50, 0, 0);
        RunFrames(2);
        Assert.Equal(0, wheel.EulerAngles.Z, 0.01f);
        wagon.Owner.Position += new Vector3(0.95f * MathF.PI / 2, 0, 0);
        RunFrames(2);
        Assert.Equal(270, wheel.EulerAngles.Z, 0.5f);
    }

    static WagonHitch PlaceWagon(float x)
    {
        var wagon = Place<Table>("{}", name: "Wagon").Get<WagonHitch>()!;
        wagon.Owner.Position = new Vector3(x, 3, 0);
        return wagon;
    }
}
