using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.Shop.Data;
using Engine.Content;
using Engine.Drawing;

namespace Game.Tests.Events;

public sealed class DailyTaskTests : LiveOpsTest
{
    const string TwoWins = "dt_s0_t1_passlevel_2", FiveWins = "dt_s1_t0_passlevel_5";

    public DailyTaskTests()
    {
        Level = 41;
        PassFirstLevelOfLaunch();
        Week.Tick();
    }

    static DailyTaskService Week => DailyTaskService.Instance;

    static int CoinsFor(string task) =>
        CoinsIn(Week.Stages.SelectMany(static stage => stage.Tasks).Single(each => each.Id == task).Rewards);

    [Fact]
    public void The_shipped_weeks_would_pass_as_a_document()
    {
        List<string> complaints = [];
        DailyTaskSettings.Validate(Week.LocalDocument, complaints, complaints);
        Assert.Empty(complaints);
        Assert.Equal(2, DailyTaskConfig.Settings.Weeks.Count);
    }

    /// <summary>The levels hold only so many toys of a kind.</summary>
    [Fact]
    public void Five_wins_a_day_finish_every_job_about_toys_in_three_of_four_weeks()
    {
        const int Wins = 35, Weeks = 200;
        var database = Assets.Load<BatchWinDebugRefs>(BatchWinDebugRefs.ResourcePath).EntityDatabase;
        List<Dictionary<ObstacleType, int>> levels = [];
        for (int i = 0; i < Wins + Weeks; i++)
        {
            levels.Add([]);
            LevelObstacleCounter.Count(Week.UnlockLevel + i, database, levels[i], out _);
        }

        Assert.All(
            from week in DailyTaskConfig.Settings.Weeks
            from stage in DailyTaskSettings.BuildStages(week, iaaSegment: false)
            from task in stage.Tasks
            where task.Category.Kind == DailyTaskCounterKind.BreakObstacleSpecial
            select task,
            task => Assert.True(Enumerable.Range(0, Weeks).Count(first => levels.Skip(first).Take(Wins)
                .Sum(toys => toys.GetValueOrDefault(task.Category.ObstacleSubtype)) >= task.Target) >= Weeks * 3 / 4, task.Id));
    }

    [Theory]
    [InlineData("""{"t":[{"k":99}]}""", "week 0 stage 0 task 0 kind 99 is not a task kind this build defines")]
    [InlineData("""{"t":[{"k":9,"n":1}]}""", "week 0 stage 0 task 0 is BreakObstacleSpecial but names no obstacle")]
    [InlineData("""{"t":[{"iaa":{"k":0,"n":1}}]}""", "week 0 stage 0 task 0 is segment-split but lacks its iap variant")]
    [InlineData("null", "week 0 stage 0 has no tasks")]
    public void A_faulty_document_is_rejected_as_a_whole(string stage, string problem)
    {
        string json = $$"""{"daily_task_unlock_level":3,"daily_task_weeks":[{"s":[{{stage}}]}]}""";
        var settings = DailyTaskSettings.Resolve(LenientJson.Read<DailyTaskBundleDto>(json), Week.LocalDocument);
        Assert.Equal(
            (problem, 41, LiveOpsConfigSource.Asset), (settings.RejectionProblems[0], settings.UnlockLevel, settings.Source));
    }

    [Fact]
    public void Counting_begins_with_the_intro_and_a_level_counts_only_if_it_is_won()
    {
        Week.AddCounter("move_used", 100, AnnouncementSource.None);
        Week.MarkStartIntroShown();
        Week.AddInLevelCounter("move_used", 10);
        Week.DiscardInLevelCounters();
        Week.AddInLevelCounter("move_used", 3);
        Week.CommitInLevelCounters();
        Assert.Equal(3, Week.GetCounter("move_used"));

        Week.AddCounter("move_used", int.MaxValue, AnnouncementSource.None);
        Assert.Equal(int.MaxValue, Week.GetCounter("move_used"));
    }

    [Fact]
    public void A_task_is_paid_once_and_not_before_its_day()
    {
        int before = Coins;
        Win(5);
        Assert.Equal((new(CoinsFor(TwoWins), 10), default(DailyTaskRewards.Payout)), (Week.ClaimTask(TwoWins), Week.ClaimTask(FiveWins)));
        KillAndStart();
        Week.ClaimTask(TwoWins);
        Assert.Equal((before + CoinsFor(TwoWins), 10), (Coins, Week.Lightnings));

        // The next day, at an earlier hour.
        QuitAndStart(TimeSpan.FromHours(22));
        Assert.Equal((new DailyTaskRewards.Payout(CoinsFor(FiveWins), 10), 2), (Week.ClaimTask(FiveWins), Week.GetCounter("daily_login")));
    }

    [Fact]
    public void Milestones_wait_across_a_kill_and_are_paid_once()
    {
        int before = Coins;
        Charge(130);
        KillAndStart();
        var milestones = Week.GetToBeCollectedLightningRewards();
        Assert.Equal([60, 130], milestones.Select(static milestone => milestone.Threshold));
        Week.CollectLightningRewards();
        Charge(10);
        Week.CollectLightningRewards();
        Assert.Equal(before + CoinsIn(milestones.Select(static milestone => milestone.Rewards)), Coins);
    }

    [Fact]
    public void The_end_claims_what_was_done_and_the_next_week_waits_until_the_result_is_seen()
    {
        int before = Coins;
        Win(5);
        int prizes = CoinsIn(
            from stage in Week.Stages
            from task in stage.Tasks
            where Week.GetCounter(task.Counter) >= task.Target
            select task.Rewards);
        QuitAndStart(TimeSpan.FromDays(30));
        PassFirstLevelOfLaunch();
        Week.Tick();
        Assert.Equal((true, false, before + prizes), (Week.HasUnseenResults, Week.HasActiveEvent, Coins));

        Week.StartNextEvent();
        Assert.Equal((true, DailyTaskTheme.Week2, 0), (Week.NeedsStartIntro, Week.CurrentTheme, Week.Lightnings));
    }

    [Fact]
    public void Of_several_tasks_on_one_counter_only_the_highest_open_one_waits_for_a_banner()
    {
        Week.DebugJumpToStage(1);
        Win(12);
        Week.AnnounceNewCompletions(AnnouncementSource.ResultClaim);
        Week.DebugJumpToStage(3);
        var completion = Assert.Single(Week.PendingCompletions, static done => done.Task.Counter == "win_count");
        Assert.Equal((FiveWins, 2), (completion.Task.Id, completion.PreviousProgress));
    }

    [Fact]
    public void A_week_saved_without_its_tables_gets_the_old_ones()
    {
        long now = TimeUtility.UnixMilliseconds;
        string old =
            $$"""{"EventId":"dt_1","StartMs":{{now}},"EndMs":{{now + 700_000}},"Counters":{"win_count":1},"IntroShown":true}""";
        Config.Set(DailyTaskService.StateKey, old, ConfigFlags.Synced);
        Week.OnPlayerSaveReset();
        Assert.Equal((500, new DailyTaskRewards.Payout(50, 0)), (Week.LightningBarMax, Week.ClaimTask("dt_s0_win_1")));
    }

    /// <summary>By these, running weeks and documents name them.</summary>
    [Fact]
    public void The_pictures_of_milestones_keep_their_numbers() => Assert.Equal(
        new[] { "coins-two", "rocket", "heart-endless", "money-bag" }.Select(static name => Assets.Load<Sprite>($"art/icons/{name}")),
        Week.ThresholdIconPalette.Take(4));

    [Fact]
    public void A_tick_with_nothing_due_allocates_nothing()
    {
        Assert.Equal(0, Allocations.OfRepeating(static () =>
        {
            Week.Tick();
            _ = Week.ClaimableTaskCount;
        }));
    }

    static void Win(int levels)
    {
        Week.MarkStartIntroShown();
        Week.AddCounter("win_count", levels, AnnouncementSource.None);
    }

    static void Charge(int lightning) =>
        EconomyService.Instance.Grant(GameResourceType.Lightning, lightning, EconomyTransaction.For("test", PaymentMethod.Free));
}
