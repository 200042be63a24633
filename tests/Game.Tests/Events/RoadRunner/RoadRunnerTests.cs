using Core.Gameplay;
using Core.LiveOps;
using Core.LiveOps.RoadRunner;
using Engine.Content;

namespace Game.Tests.Events;

public sealed class RoadRunnerTests : LiveOpsTest
{
    public RoadRunnerTests()
    {
        Level = 25;
        Later(TimeSpan.Zero);
    }

    static RoadRunnerEventController Run => RoadRunnerEventController.Instance;

    [Theory]
    [InlineData(1, 0, 1)]
    [InlineData(2, 1, 0)]
    [InlineData(8, 2, 3)]
    [InlineData(28, 6, 0)]
    public void Each_step_counts_its_own_wins_also_over_a_restart(int wins, int step, int winsOnStep)
    {
        Win(wins);
        Later(TimeSpan.FromHours(1));
        Assert.Equal((new RoadRunnerProgress(step, winsOnStep), step), (Run.Progress, Run.ClaimableSteps.Count));
    }

    [Fact]
    public void A_chest_is_paid_once_and_only_when_it_is_reached()
    {
        int before = Coins;
        Win(2);
        Run.ClaimStep(0);
        Run.ClaimStep(2);
        KillAndStart();
        Run.ClaimStep(0);
        Assert.Equal(before + CoinsIn(RoadRunnerSettings.Current.Steps[0].Rewards), Coins);
    }

    [Fact]
    public void The_next_run_waits_for_the_chests_that_were_left()
    {
        var (before, first) = (Coins, Run.EventId);
        Win(9);
        Later(TimeSpan.FromDays(4));
        Assert.Equal((first, 2), (Run.EventId, Run.BuildPendingEndRewards().Count));

        Run.ClaimPendingEndRewards();
        Run.ClaimPendingEndRewards();
        Run.Tick();
        int prizes = CoinsIn(RoadRunnerSettings.Current.Steps.Take(2).Select(static step => step.Rewards));
        Assert.Equal((before + prizes, default(RoadRunnerProgress), true), (Coins, Run.Progress, Run.NeedsStartIntro));
    }

    [Fact]
    public void A_run_that_ends_in_a_level_makes_room_for_the_next_one_which_counts_that_levels_win()
    {
        Win(1);
        string? first = Run.EventId;
        MoveClock(TimeSpan.FromDays(4));
        RunFrames(1);
        Win(1);
        Assert.NotEqual(first, Run.EventId);
        Assert.Equal((new RoadRunnerProgress(0, 1), 1), (Run.Progress, Run.LastWinPoints));
    }

    [Fact]
    public void The_button_collects_the_first_win_after_a_loss()
    {
        Win(3);
        Run.Unseen.CollectFrom = null;
        Variable.Get<IntVariable>("Int_ConsecutiveWinCount").Value = 0;
        RunFrames(1);
        Win(1);
        Assert.Equal((new RoadRunnerProgress(1, 0), 1), (Run.Unseen.CollectFrom, Run.LastWinPoints));
    }

    [Fact]
    public void A_quiet_frame_of_the_run_allocates_nothing() => Assert.Equal(0, Allocations.OfRepeating(Run.OnUpdate));

    [Fact]
    public void A_new_document_changes_only_the_next_run_and_steps_that_pay_nothing_settle_silently()
    {
        Config.Set("road_runner_config", """{"road_runner_steps": [{"w": 1}]}""");
        Assert.Equal(6, Run.Ladder.StepCount);
        Run.StartNewEvent();
        Win(1);
        Assert.Equal((1, 1), (Run.Ladder.StepCount, Run.ClaimableSteps.Count));
        Run.FinishEventNow();
        Run.Tick();
        Assert.True(Run.HasActiveEvent && Run.CurrentStep == 0);
    }

    [Fact]
    public void Behind_a_raised_unlock_level_a_run_is_played_out_and_none_begins()
    {
        string? first = Run.EventId;
        Config.Set("road_runner_config", """{"road_runner_unlock_level": 99}""");
        Win(2);
        Assert.Equal((true, 1), (Run.IsUnlocked, Run.ClaimableSteps.Count));
        Later(TimeSpan.FromDays(4));
        Assert.True(Run.IsUnlocked);
        Run.ClaimPendingEndRewards();
        Later(TimeSpan.FromDays(4));
        Assert.Equal((first, false), (Run.EventId, Run.IsUnlocked));
    }

    [Theory]
    [InlineData("{", 1)]
    [InlineData("""{"EventId": "rr_1", "EndMs": 2, "Steps": [], "ClaimableSteps": [77], "StepGrantIds": null}""", 0)]
    public void A_damaged_state_leads_to_a_new_run(string json, int warnings)
    {
        Config.Set(RoadRunnerEventController.StateKey, json, ConfigFlags.Synced);
        Later(TimeSpan.Zero);
        Assert.Equal((true, 6, warnings), (Run.HasActiveEvent, Run.Ladder.StepCount, TakeProblems().Length));
    }

    [Theory]
    [InlineData("[]", "the ladder is empty")]
    [InlineData("""[{"w": 0}]""", "step 0 needs a win streak of 0")]
    [InlineData("""[{"w": 1, "c": 3}]""", "step 0 has chest colour 3")]
    public void A_faulty_document_is_rejected_whole(string steps, string problem)
    {
        Config.Set("road_runner_config", $$"""{"road_runner_unlock_level": 3, "road_runner_steps": {{steps}}}""");
        Assert.Equal(25, Run.UnlockLevel);
        Assert.Contains(problem, Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_run_without_its_steps_gets_those_of_the_nearest_revision_and_is_reported_as_migrated()
    {
        Config.Set(RoadRunnerEventController.StateKey,
            """{"EventId": "rr_1", "EndMs": 9000000000000, "ConfigVersion": 7, "ClaimableSteps": [0]}""", ConfigFlags.Synced);
        SentEvents.Take();
        Run.OnPlayerSaveReset();
        Assert.Contains("No config wired at version 7", Assert.Single(TakeProblems()));
        Assert.Equal((6, 7), (Run.Ladder.StepCount, Run.ContentVersion));
        Assert.Equal(2, SentEvents.Take().Count(sent => sent.Contains("migrated")));
        Assert.True(Run.ClaimStep(0));
    }

    [Fact]
    public void A_run_tells_each_step_of_its_life_once()
    {
        int finished = 0;
        string id = Run.EventId!;
        Run.Finished += () => finished++;
        SentEvents.Take();
        Win(3);
        Assert.Equal((3, new RoadRunnerProgress(0, 0)), (Run.LastWinPoints, Run.Unseen.CollectFrom));
        MoveClock(TimeSpan.FromDays(4));
        Run.Tick();
        Run.Tick();
        Run.ClaimPendingEndRewards();
        Assert.Equal(1, finished);
        Assert.Equal(
            ["progress", "progress", "step_reached", "progress", "completed", "step_completed"],
            SentEvents.Take().Where(sent => sent.StartsWith("liveops_") && sent.Contains(id))
                .Select(sent => sent.Split(' ')[0]["liveops_".Length..]));
    }

    [Fact]
    public void A_loss_costs_the_wins_on_the_step_but_not_the_step()
    {
        Win(3);
        ((ILevelListener)Run).OnLevelLost(FailCause.AbruptQuit);
        Assert.Equal(new RoadRunnerProgress(1, 0), Run.Progress);
    }

    [Fact]
    public void The_shipped_ladder_passes_the_checks_of_a_document()
    {
        List<string> findings = [];
        RoadRunnerSettings.Validate(Assets.Load<RoadRunnerConfig>("features/road-runner/Config").Document, findings, findings);
        Assert.Empty(findings);
    }

    static void Win(int count)
    {
        for (int i = 0; i < count; i++) ((ILevelListener)Run).OnLevelWon(new LevelWin { Level = 25, AttemptId = "" });
    }

    void Later(TimeSpan time)
    {
        QuitAndStart(time);
        PassFirstLevelOfLaunch();
        Run.Tick();
    }
}
