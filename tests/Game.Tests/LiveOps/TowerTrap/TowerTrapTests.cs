using Core.LiveOps;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.Traps;
using Foundation;

namespace Game.Tests.LiveOps;

public sealed class TowerTrapTests : GameTest
{
    public TowerTrapTests()
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 80;
        MainSequenceService.Instance.ExitInitialPhase();
        Tower.Tick();
        Assert.True(Tower.Join(TowerTrapEventController.JoinSource.Debug));
    }

    static TowerTrapEventController Tower => TowerTrapEventController.Instance;

    [Theory]
    [InlineData(100, "[68, 68, 7]", "removes nobody")]
    [InlineData(100, "[68, 7.5, 7]", "not a whole number")]
    [InlineData(100, "[68, 47, 8]", "ends at 8")]
    [InlineData(99, "[68, 47, 7]", "config uses 100")]
    public void A_wrong_script_is_refused(int lobby, string answer, string reason) =>
        Assert.Contains(reason, Assert.Throws<InvalidOperationException>(() => TowerTrapStepPlan.CalculateWithScript(
            $"var TOWER_TRAP_LOBBY_SIZE = {lobby}; function calculateTowerTrapSteps() {{ return {answer}; }}", ["N", "H", "N"], 7, 100)).Message);

    [Fact]
    public void Only_living_bots_are_shown_and_they_keep_their_spots()
    {
        var stations = Tower.GetStationSpots(botSlots: 8, noRefillStations: 2);
        Assert.DoesNotContain(null, stations[0]);
        for (int station = 1; station < stations.Length; station++)
        {
            Assert.DoesNotContain(stations[station], entry => entry?.EliminationStep <= station);
            Assert.All(stations[station - 1].Zip(stations[station]), pair => Assert.True(!(pair.First?.EliminationStep > station) || pair.First == pair.Second));
        }
    }

    [Fact]
    public void A_won_stage_is_paid_once_and_opens_the_next()
    {
        var coins = Variable.Get<IntVariable>("Int_Coin");
        for (int win = 0; win < 9; win++) Tower.OnLevelWon(80);
        int expected = coins.Value + TrapPlan.RewardShare(1000, Tower.GetRemainingPlayers(7));
        Assert.True(Tower.SettleRun());
        Tower.OnPlayerSaveReset();
        Assert.False(Tower.SettleRun());
        Assert.Equal((expected, 12, true), (coins.Value, Tower.RequiredWins, Tower.CanJoin));
    }

    [Fact]
    public void A_fall_locks_the_stage_for_a_while_and_the_next_day_lifts_that()
    {
        Tower.OnLevelFailed(FailCause.Fail);
        Tower.SettleRun();
        Assert.False(Tower.CanJoin);
        Tower.DebugEndDayNow();
        Assert.True(Tower.CanJoin);
    }
}
