using Core.LiveOps;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.Traps;
using Core.LiveOps.TroubleTrap;

namespace Game.Tests.Events;

public sealed class TroubleTrapTests : LiveOpsTest
{
    public TroubleTrapTests()
    {
        Level = 80;
        PassFirstLevelOfLaunch();
        TroubleTrapEventController.DebugKeepOpen = true;
        Trap.Tick();
    }

    static TroubleTrapEventController Trap => TroubleTrapEventController.Instance;

    [Theory]
    [InlineData(8, "[68, 47, 7]", "script declares TROUBLE_TRAP_STAGE_COUNT=8, config uses 3")]
    [InlineData(3, "[70, 70, 7]", "script plan invalid: stage 2 does not eliminate anyone (70 -> 70) (70,70,7)")]
    [InlineData(3, "[68, 12.5, 7]", "stage 2 is not an integer")]
    [InlineData(3, "[68, 47, 8]", "script plan ends at 8, expected 7")]
    [InlineData(3, "null", "script returned null instead of an array")]
    public void A_wrong_script_is_refused(int stages, string answer, string reason)
    {
        string script = $"var TROUBLE_TRAP_LOBBY_SIZE = 100, TROUBLE_TRAP_STAGE_COUNT = {stages};"
            + $"function calculateTroubleTrapStages() {{ return {answer}; }}";
        Assert.StartsWith(reason, Assert.Throws<InvalidOperationException>(
            () => TroubleTrapStagePlanner.CalculateWithScript(script, ["N", "H", "N"], 7, 100, 3)).Message);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(20)]
    [InlineData(93)]
    public void The_shipped_script_reaches_any_target_and_a_hard_level_takes_more(int winners)
    {
        int[] Plan(string second) => TroubleTrapStagePlanner.CalculateWithScript(
            Trap.Config.StagePlanScriptSource, ["N", second, "N", "N", "H", "N", "N"], winners, 100, 7);
        Assert.Equal(winners < 93, Plan("SH")[1] < Plan("N")[1]);
    }

    [Theory]
    [InlineData(121, true)]
    [InlineData(120, false)]
    public void Joining_closes_before_the_window_does(int minutesLeft, bool canJoin)
    {
        MoveClock(TimeSpan.FromMinutes(2880 - minutesLeft));
        Trap.Join();
        Assert.Equal(canJoin, Trap.IsJoined);
    }

    [Fact]
    public void A_won_run_outlasts_a_kill_is_paid_once_and_closes_its_window()
    {
        Win(9);
        int expected = Coins + TrapPlan.RewardShare(5000, Trap.FinalWinnerTarget);
        KillAndStart();
        Assert.Equal(Trap.FinalWinnerTarget, Trap.GetWinnerEntries().Count);
        Assert.True(Trap.GrantReward());
        KillAndStart();
        Assert.False(Trap.GrantReward());
        Assert.Equal((expected, true, false), (Coins, Trap.IsTakingPart, Trap.CanJoin));
    }

    [Fact]
    public void The_player_who_falls_takes_a_place_among_those_who_sink()
    {
        Win(2);
        Assert.Equal((9, 2), Fates(Trap.GetStepEntries(1, 2), 2));
        Trap.OnLevelFailed(FailCause.Fail);
        Assert.Equal((9, 2), Fates(Trap.GetStepEntries(2, 3), 3));
        Assert.Equal(Trap.StagePlayerCounts![1], Trap.GetRemainingPlayers(2));
        Assert.Equal(Trap.StagePlayerCounts[2] - 1, Trap.GetRemainingPlayers(3));

        static (int, int) Fates(List<TrapEntry> entries, int step) =>
            (entries.Count(entry => entry.IsAliveAt(step)), entries.Count(entry => !entry.IsAliveAt(step)));
    }

    [Fact]
    public void The_wait_after_a_fall_holds_back_the_next_window()
    {
        Win(1);
        MoveClock(TimeSpan.FromMinutes(2870));
        Trap.OnLevelFailed(FailCause.Quit);
        Trap.MarkResolveSeen();
        Pass(TimeSpan.FromMinutes(29));
        Assert.Equal((false, true), (Trap.HasActiveEvent, TroubleTrapEventButton.IsWanted(Trap)));
        Pass(TimeSpan.FromMinutes(1));
        Assert.True(Trap.NeedsStartIntro);
    }

    [Fact]
    public void A_run_ends_with_its_window_which_is_reported_once_and_the_next_waits_until_that_was_seen()
    {
        Win(3);
        SentEvents.Take();
        Pass(TimeSpan.FromDays(2));
        Trap.OnLevelWon(83);
        Trap.OnLevelFailed(FailCause.Fail);
        Pass(TimeSpan.FromMinutes(1));
        Assert.Equal((3, true, false), (Trap.CurrentProgress, Trap.NeedsTimeoutResolve, Trap.HasActiveEvent));
        Assert.Collection(SentEvents.Take().Where(static sent => sent.Contains("trouble_trap")),
            static sent => Assert.Matches("run_ended.*\"expired\"", sent),
            static sent => Assert.Matches("completed.*\"expired\"", sent));
        Trap.MarkResolveSeen();
        Trap.Tick();
        Assert.True(Trap.CanJoin);
    }

    [Fact]
    public void Without_the_switch_a_player_is_carried_through_the_window_and_then_gets_the_tower_back()
    {
        Win(1);
        TroubleTrapEventController.DebugKeepOpen = false;
        Trap.OnLevelFailed(FailCause.Fail);
        Trap.MarkResolveSeen();
        Pass(TimeSpan.FromMinutes(30));
        Assert.Equal((true, false), (Trap.CanJoin, TowerTrapEventController.Instance.IsUnlocked));
        Pass(TimeSpan.FromDays(2));
        Assert.Equal((false, true), (Trap.HasActiveEvent, TowerTrapEventController.Instance.IsUnlocked));
    }

    [Theory]
    [InlineData("""{"EventId":"tt_1","Joined":true,"Progress":7,"StagePlayerCounts":[1,2]}""", true)]
    [InlineData("""{"EventId":"tt_1","Joined":true,"Progress":7,"RewardClaimed":true}""", false)]
    [InlineData("""{"EventId":"tt_1","Joined":true,"Eliminated":true,"ResolveSeen":true}""", false)]
    [InlineData("{damaged", false)]
    public void Old_and_damaged_states_are_repaired(string state, bool isOwed)
    {
        int before = Coins;
        Config.Set(TroubleTrapEventController.StateKey, state, ConfigFlags.Synced);
        Trap.OnPlayerSaveReset();
        Assert.Equal(state.EndsWith('}') ? 0 : 1, TakeProblems().Length);
        Assert.Equal(isOwed, Trap.GrantReward());
        Assert.Equal((isOwed, false), (Coins > before, Trap.IsJoined));
    }

    static void Win(int levels)
    {
        Trap.Join();
        for (int i = 0; i < levels; i++) Trap.OnLevelWon(80 + i);
    }
}
