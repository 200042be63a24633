using Core.LiveOps.Traps;

namespace Game.Tests.Events;

public sealed class TrapPlanTests
{
    [Theory]
    [InlineData(100, 7, 7, "68,47,32,22,15,10,7")]
    [InlineData(100, 7, 1, "52,27,14,7,4,2,1")]
    [InlineData(100, 7, 100, "99,98,97,96,95,94,93")]
    [InlineData(3, 7, 7, "7,6,5,4,3,2,1")]
    [InlineData(100, 1, 5, "5")]
    public void The_built_in_curve_drops_somebody_at_every_stage(int lobby, int stages, int winners, string plan) =>
        Assert.Equal(plan, TrapPlan.Format(TrapPlan.BuildFallbackPlan(lobby, stages, winners)));

    [Theory]
    [InlineData(100, double.NaN, 2)]
    [InlineData(100, 0.25, 3)]
    [InlineData(100, 1, 4)]
    [InlineData(10, 1, 3)]      // four can't finish where seven have to drop out
    [InlineData(8, 0.5, 1)]     // no row can be reached
    public void Only_rows_that_can_be_reached_are_drawn(int lobby, double roll, int winners) =>
        Assert.Equal(winners, TrapPlan.RollFinalWinnerCount(WinnerCountWeight.BuildWinnerTable(0, 10, 10, 20), roll, lobby, 7));

    [Theory]
    [InlineData(5000, 7, 720)]
    [InlineData(5000, 3, 1670)]
    [InlineData(5000, 5, 1000)]
    [InlineData(0, 3, 0)]
    public void A_share_is_rounded_up_to_tens(int pot, int winners, int share) =>
        Assert.Equal(share, TrapPlan.RewardShare(pot, winners));

    [Fact]
    public void The_bots_follow_the_plan_and_keep_their_faces()
    {
        int[] steps = TrapLobby.BuildEliminationSteps("abc", [68, 47, 32, 22, 15, 10, 7], 99);
        Assert.Equal([32, 21, 15, 10, 7, 5, 3, 6], steps.Order().CountBy(static step => step).Select(static group => group.Value));
        Assert.Equal(14_351_730, TrapLobby.MakeBotEntry("abc", 0, steps).IconIndex);
    }
}
