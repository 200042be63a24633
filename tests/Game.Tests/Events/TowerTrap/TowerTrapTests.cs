using Core.LiveOps;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.Traps;

namespace Game.Tests.Events;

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
            $"var TOWER_TRAP_LOBBY_SIZE = {lobby}; function calculateTowerTrapSteps() {{ return {answer}; }}", ["N", "H", "N"], 7,
            100)).Message);

    [Fact]
    public void Only_living_bots_are_shown_and_they_keep_their_spots()
    {
        var stations = Tower.GetStationSpots(botSlots: 8, new TowerTrapCrowdSettings());
        Assert.DoesNotContain(null, stations[0]);
        for (int station = 1; station < stations.Length; station++)
        {
            Assert.DoesNotContain(stations[station], entry => entry?.EliminationStep <= station);
            Assert.All(stations[station - 1].Zip(stations[station]),
                pair => Assert.True(!(pair.First?.EliminationStep > station) || pair.First == pair.Second));
        }
    }

    [Fact]
    public void A_won_stage_is_paid_once_and_opens_the_next()
    {
        var coins = Variable.Get<IntVariable>("Int_Coin");
        for (int win = 0; win < 9; win++) Tower.OnLevelWon(80);
        int expected = coins.Value + TrapPlan.RewardShare(1000, Tower.GetRemainingPlayers(Tower.RequiredWins));
        Assert.True(Tower.SettleRun());
        Tower.OnPlayerSaveReset();
        Assert.False(Tower.SettleRun());
        Assert.Equal((expected, 5, true), (coins.Value, Tower.RequiredWins, Tower.CanJoin));
    }

    [Fact]
    public void A_run_keeps_the_length_that_it_was_joined_with()
    {
        string saved = Config.Get("tower_trap_state", "")!;
        int plan = saved.IndexOf('[', saved.IndexOf("\"StepPlayerCounts\""));
        Config.Set("tower_trap_state", saved[..plan] + "[69,48,33,23,16,11,7" + saved[saved.IndexOf(']', plan)..], ConfigFlags.Synced);
        Tower.OnPlayerSaveReset();
        for (int win = 0; win < 6; win++) Tower.OnLevelWon(80);
        Assert.Equal((7, false), (Tower.RequiredWins, Tower.HasPendingWin));
        Tower.OnLevelWon(80);
        Assert.True(Tower.HasPendingWin);
    }

    [Fact]
    public void A_fall_locks_the_stage_for_a_while_and_the_next_day_lifts_that()
    {
        MoveClock(TimeSpan.FromMilliseconds(Tower.RemainingMs - 60_000));
        Tower.OnLevelFailed(FailCause.Fail);
        for (int win = 0; win < 9; win++) Tower.OnLevelWon(80);
        Tower.SettleRun();
        Assert.False(Tower.CanJoin);
        Assert.InRange(Tower.RetryCooldownRemainingMs, 1, 60_000);
        Tower.DebugEndDayNow();
        Assert.True(Tower.CanJoin);
    }

    [Theory]
    [InlineData(1, 2, new[] { 1, 2 })]
    [InlineData(5, 3, new[] { 3, 4, 5 })]
    [InlineData(-4, 1, new[] { 0, 1 })]
    [InlineData(2, 2, new[] { 2 })]
    public void Visible_falls_fill_their_range_and_vary_where_they_can(int min, int max, int[] counts)
    {
        var crowd = new TowerTrapCrowdSettings { HardFalls = new() { Min = min, Max = max } };
        int[] drops = TowerTrapLobby.BuildVisibleDrops("abc", ["X", .. Enumerable.Repeat("H", 200)], crowd);
        Assert.Equal([-1, .. counts], drops.Distinct().Order());
        Assert.Equal(counts.Length == 1, Enumerable.Range(1, 198).Any(i => drops[i] == drops[i + 1] && drops[i] == drops[i + 2]));
    }

    [Fact]
    public void The_crowd_is_the_same_after_a_restart()
    {
        Tower.OnLevelWon(80);
        var before = Tower.GetStationSpots(botSlots: 8, new TowerTrapCrowdSettings());
        KillAndStart();
        Assert.Equal(before, Tower.GetStationSpots(botSlots: 8, new TowerTrapCrowdSettings()));
    }

    [Fact]
    public void A_run_that_outlives_its_day_is_reported_once_and_holds_the_next_day_back()
    {
        Tower.OnLevelWon(80);
        string run = Tower.RunId!;
        SentEvents.Take();
        Pass(TimeSpan.FromDays(1));
        string[] sent = [.. SentEvents.Take().Where(each => each.Contains(run))];
        Assert.Equal(["liveops_run_ended", "liveops_completed"], sent.Select(static each => each.Split(' ')[0]));
        Assert.All(sent, static each => Assert.Contains("expired", each));

        KillAndStart();
        Assert.DoesNotContain(SentEvents.Take(), each => each.Contains(run));
        Assert.Equal((true, false, false), (Tower.NeedsTimeoutResolve, Tower.NeedsLevelResolve, Tower.HasActiveDay));
    }

    [Fact]
    public void A_fall_opens_the_tower_only_on_its_own_day()
    {
        Tower.OnLevelFailed(FailCause.Fail);
        Assert.Equal((true, false), (Tower.NeedsLevelResolve, Tower.HasEmptyResult));
        Pass(TimeSpan.FromDays(1));
        Assert.Equal((false, true), (Tower.NeedsLevelResolve, Tower.HasEmptyResult));
    }

    [Theory]
    [InlineData("""{"CycleId":"towertrap_0","Joined":true,"Progress":-3,"ShownProgress":9,"StepPlayerCounts":[5,5]}""")]
    [InlineData("""{"CycleId":"towertrap_0","Joined":true,"Eliminated":true,"StageIndex":44,"StepLevelTypes":[null]}""")]
    [InlineData("""{"Joined":"perhaps"}""")]
    public void A_damaged_state_leads_into_a_new_day(string json)
    {
        Config.Set("tower_trap_state", json, ConfigFlags.Synced);
        Tower.OnPlayerSaveReset();
        Assert.Equal(Tower.RequiredWins + 1, Tower.GetStationSpots(botSlots: 8, new TowerTrapCrowdSettings()).Length);
        Tower.SettleRun();
        Assert.Equal((true, 0, 1), (Tower.CanJoin, Tower.StageIndex, TakeProblems().Length));
    }
}
