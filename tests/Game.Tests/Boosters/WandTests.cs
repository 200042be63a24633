using System.Numerics;
using Core.Boosters;
using Core.Gameplay;
using Engine.Dynamics;

namespace Game.Tests.Boosters;

public sealed class WandTests : BoosterTest
{
    [Theory]
    [InlineData(1, new[] { "-1 2" })]
    [InlineData(3, new[] { "-1 2", "-1 1", "-1 0" })]
    [InlineData(9, new[] { "-1 2", "-1 1", "-1 0", "1 0" })] // the stone below the charge stays, its neighbours don't
    public void Toys_are_chosen_from_the_top_down(int count, string[] places)
    {
        PlayOnTable(
            Toy("Stone_2", 1, 0), Toy("Stone_2", 0, 0), Toy("Tnt_2", 0, 1),
            Toy("Stone_2", -1, 0), Toy("Stone_2", -1, 1), Toy("Stone_2", -1, 2));
        var chosen = FairyDustTargeting.SelectTop(Controller.CurrentLevel!, count, [ObstacleType.Tnt], skipAirborne: true);
        var cells = chosen.Select(static toy => toy.Owner.Position / 2);
        Assert.Equal(places, cells.Select(static cell => $"{(int)MathF.Round(cell.X)} {(int)MathF.Round(cell.Y) - 2}"));
    }

    [Fact]
    public void A_toy_in_the_air_is_left_alone()
    {
        PlayOnTable();
        var stone = Toys.Single(static toy => toy.Type == ObstacleType.Stone);
        stone.Owner.Position += new Vector3(0, 4, 0);
        Assert.DoesNotContain(stone, FairyDustTargeting.SelectTop(Controller.CurrentLevel!, 6, [], skipAirborne: true));
        Assert.Contains(stone, FairyDustTargeting.SelectTop(Controller.CurrentLevel!, 6, [], skipAirborne: false));
    }

    [Fact]
    public void Lifting_the_last_toys_wins_the_level()
    {
        PlayOnTable(Toy("Stone_2", 0, 0), Toy("Can_2", 0, 1));
        Manager.ActivateSequenceAsync(Named("FairyDust")).Forget();
        RunSeconds(5);
        Assert.Equal((AttemptState.Won, false), (Controller.State, Manager.SequenceRunning));
    }

    [Fact]
    public void Toys_get_their_weight_and_grip_back_when_the_attempt_ends_in_the_lift()
    {
        PlayOnTable();
        var stone = Toys.Single(static toy => toy.Type == ObstacleType.Stone);
        var collider = stone.Owner.GetBelow<Collider>()!;
        var before = (true, stone.Body!.LinearDamping, collider.Material);
        Manager.ActivateSequenceAsync(Named("FairyDust")).Forget();
        RunSeconds(2.5);
        Assert.True(stone.Owner.Position.Y > 4.5f && ObstacleGlow.Find(stone)!.Owner.IsActive);
        Controller.NotifyLevelQuit();
        RunFrames(2);
        Assert.Equal(before, (stone.Body.UsesGravity, stone.Body.LinearDamping, collider.Material));
        Assert.False(ObstacleGlow.Find(stone)!.Owner.IsActive);
    }
}
