using Core.LiveOps;
using Core.LiveOps.PowerPlay;
using Core.Notifications;
using Engine.Content;
using Engine.Loop;

namespace Game.Tests.Events;

public sealed class PowerPlayTests : LiveOpsTest
{
    const long Minute = TimeSpan.MillisecondsPerMinute;

    public PowerPlayTests()
    {
        Level = 38;
        Later(TimeSpan.Zero);
    }

    static PowerPlayEventController Race => PowerPlayEventController.Instance;

    static int FirstPrize => CoinsIn(Race.Settings.Race.RankRewards[0]!.Rewards);

    [Fact]
    public void Wins_score_by_difficulty_with_the_points_that_the_session_began_with()
    {
        Race.OnLevelWon(1, LevelDifficulty.Hard);
        Join();
        int points = Enum.GetValues<LevelDifficulty>().Sum(Race.Settings.Race.PointsForDifficulty);
        Config.Set("power_play_config", """{"power_play_hard_win_points": 50}""");
        foreach (var difficulty in Enum.GetValues<LevelDifficulty>()) Race.OnLevelWon(1, difficulty);
        KillAndStart();
        Assert.Equal(points, Race.SessionScore);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // killed while the final board is shown
    public void A_prize_is_paid_once_and_a_pause_follows(bool isInterrupted)
    {
        int before = Coins;
        RaceWith(99);
        Race.MarkResolvePresented();
        if (!isInterrupted) Dismiss();
        KillAndStart();
        KillAndStart();
        Assert.Equal((before + FirstPrize, false, true), (Coins, Race.HasResult, Race.IsOnCooldown));
        Later(TimeSpan.FromHours(1));
        Assert.True(Race.CanStartSession);
    }

    [Fact]
    public void Whoever_sees_a_prize_on_the_next_day_races_again_after_the_pause()
    {
        RaceWith(99);
        Later(TimeSpan.FromDays(1));
        Dismiss();
        Assert.True(Race.IsOnCooldown);
        Later(TimeSpan.FromMinutes(6));
        Race.Tick();
        Assert.True(Race.CanStartSession);
    }

    [Theory]
    [InlineData(0, 1)] // lost
    [InlineData(99, 2)]
    public void The_day_ends_with_a_loss_or_the_second_win(int score, int sessions)
    {
        for (int i = 0; i < sessions; i++)
        {
            RaceWith(score);
            Dismiss();
            Later(TimeSpan.FromHours(1));
        }

        Assert.True(Race.IsNextRaceTomorrow && !Race.HasActiveEvent);
        Later(TimeSpan.FromDays(1));
        Assert.True(Race.NeedsStartPopup);
    }

    [Fact]
    public void Midnight_cuts_a_session_short_and_its_prize_outlasts_the_day()
    {
        Config.Set("power_play_config", """{"power_play_session_duration_minutes": 60}""");
        Later(TimeSpan.FromMilliseconds(Race.WindowRemainingMs - 40 * Minute));
        Join();
        Assert.InRange(Race.SessionRemainingMs, 39 * Minute, 40 * Minute);
        Race.DebugAdjustScore(99);
        Later(TimeSpan.FromDays(3));
        int before = Coins;
        Dismiss();
        Assert.Equal((before + FirstPrize, 0), (Coins, Race.WonSessionCount));
    }

    [Theory]
    [InlineData(9)]
    [InlineData(-9)]
    public void A_race_and_its_prize_outlast_a_flight(int hours)
    {
        int before = Coins;
        Join();
        Race.DebugAdjustScore(99);
        ((ManualTimeProvider)Time.Provider).Zone = TimeZoneInfo.CreateCustomTimeZone("Test", TimeSpan.FromHours(hours), "", "");
        Race.Tick();
        Assert.True(Race.IsSessionLive);
        Later(TimeSpan.FromHours(2));
        Dismiss();
        Assert.Equal(before + FirstPrize, Coins);
    }

    [Fact]
    public void No_race_begins_in_the_last_half_hour_of_a_day()
    {
        Later(TimeSpan.FromMilliseconds(Race.WindowRemainingMs - 30 * Minute));
        Assert.Empty(Race.StartSession(PowerPlayEventController.JoinSurfaceStartPopup));
        Assert.False(Race.HasActiveEvent);
        Later(TimeSpan.FromMinutes(30));
        Join();
    }

    [Fact]
    public void A_declined_invitation_comes_again_after_half_an_hour()
    {
        Race.AcknowledgeStartPopup();
        Race.SuppressStartPopup();
        Assert.False(Race.NeedsStartPopup);
        Later(TimeSpan.FromMinutes(31));
        Assert.True(Race.NeedsStartPopup);
    }

    [Theory]
    [InlineData("{", 1)]
    [InlineData("""{"SessionActive": true, "SessionEndMs": 5, "Bots": [{"Progress": null}], "ResolveBoard": null}""", 0)]
    public void A_damaged_state_leads_to_a_new_day(string json, int warnings)
    {
        Config.Set(PowerPlayEventController.StateKey, json, ConfigFlags.Synced);
        Later(TimeSpan.Zero);
        Assert.Equal((true, warnings), (Race.IsWindowLive, TakeProblems().Length));
    }

    [Fact]
    public void The_last_minutes_of_a_session_are_announced_and_a_joined_day_is_not()
    {
        Join();
        List<NotificationCandidate> candidates = [];
        Assert.StartsWith(
            "player already joined", new PowerPlayLastChanceNotification().Collect(NotifContext.Capture(), candidates));
        Assert.Null(new PowerPlayRaceEndingNotification().Collect(NotifContext.Capture(), candidates));
        Assert.Equal(NotifContext.LocalNow.AddMinutes(15), Assert.Single(candidates).FireAt);
    }

    [Theory]
    [InlineData(9, 0)]
    [InlineData(12, 2)]
    [InlineData(13, 4)]
    [InlineData(99, 5)]
    public void A_rival_keeps_to_its_warm_up_cooldown_and_cap(int minute, int score)
    {
        var bot = new PowerPlayBotState { Progress = [2], WarmupMinutes = 10, CooldownMinutes = 3, MaxScore = 5 };
        Assert.Equal(score, PowerPlayLeaderboard.ScoreOf(bot, 0, minute * Minute, out _));
    }

    [Theory]
    [InlineData(true, new[] { 11, 10 }, 30)]
    [InlineData(false, new[] { 10 }, 29)]
    public void Lively_rivals_score_at_different_seconds_and_none_at_the_very_end(bool areLively, int[] early, int late)
    {
        Config.Set("lively_bots", areLively);
        var state = new PowerPlayState { SessionEndMs = 30 * Minute };
        for (int seed = 0; seed < 9; seed++)
            state.Bots.Add(new PowerPlayBotState { Id = $"{seed}", Progress = [1], MaxScore = 99, RollSeed = seed });
        Assert.Equal(early, ScoresAt(10.5));
        Assert.Equal([late], ScoresAt(29.9));
        Assert.Equal([30], ScoresAt(30));

        IEnumerable<int> ScoresAt(double minutes) => PowerPlayLeaderboard.BuildRanking(state, "Me", 0, (long)(minutes * Minute))
            .Where(static entry => !entry.IsPlayer).Select(static entry => entry.Score).Distinct();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_listed_first_at_the_start_isnt_always_the_fastest_if_rivals_are_lively(bool areLively)
    {
        Config.Set("lively_bots", areLively);
        var state = new PowerPlayState();
        var first = Enumerable.Range(0, 20).Select(run =>
        {
            PowerPlayLeaderboard.GenerateBots(state, $"{run}", Race.Settings, Level);
            string? listedFirst = PowerPlayLeaderboard.BuildRanking(state, "", 0, 0)[0].Name;
            return state.Bots.Find(bot => bot.Name == listedFirst)!.Probability[0];
        });
        Assert.Equal(areLively, first.Distinct().Count() > 1);
    }

    [Fact]
    public void Rivals_score_only_what_a_win_brings()
    {
        var settings = Race.Settings;
        var wins = Enum.GetValues<LevelDifficulty>().Select(settings.Race.PointsForDifficulty).Prepend(0);
        Assert.Empty(settings.BotTiers.SelectMany(static tier => tier.Bots).SelectMany(static bot => bot.Progress).Except(wins));
    }

    [Theory]
    [InlineData(9, 1)]
    [InlineData(10, 2)]
    public void Of_equal_scores_the_earlier_leads_and_otherwise_the_rival(int playerMinute, int rank)
    {
        var state = new PowerPlayState { SessionScore = 2, SessionLastScoreMs = playerMinute * Minute };
        state.Bots.Add(new PowerPlayBotState { Progress = [2], WarmupMinutes = 10, MaxScore = 2 });
        var board = PowerPlayLeaderboard.BuildRanking(state, "Me", 0, 20 * Minute);
        Assert.Equal(
            (rank, rank), (board.Single(entry => entry.IsPlayer).Rank, PowerPlayLeaderboard.PlayerRank(state, 20 * Minute)));
    }

    [Fact]
    public void The_course_keeps_its_length_and_the_best_rival_reaches_the_line_only_at_the_end()
    {
        Join();
        Race.DebugBankWin();
        int course = Race.GetCourseLength(), best = 0;
        for (int minute = 1; minute <= 30; minute++)
        {
            Assert.True(minute > 20 || best < course);
            MoveClock(TimeSpan.FromMinutes(1));
            Race.Tick();
            best = Race.GetLeaderboard().First(static racer => !racer.IsPlayer).Score;
            Assert.Equal(course, Race.GetCourseLength());
        }

        Assert.Equal((false, course), (Race.IsSessionLive, best));
    }

    [Theory]
    [InlineData("""{"power_play_bot_count": 5}""", "bot count 5 — must be 1..4")]
    [InlineData("""{"power_play_rank_rewards": []}""", "no rank pays anything")]
    [InlineData(
        """{"power_play_bot_tiers": [{"max_score": 9, "bots": [{"progress": [1], "probability": [1], "warmup_minutes": 0}]}]}""",
        "bot tier 1 bot 1 cooldown_minutes (missing)")]
    public void A_faulty_document_is_rejected_whole(string json, string problem)
    {
        Config.Set("power_play_config", json);
        Assert.Equal((LiveOpsConfigSource.Asset, 4), (Race.Settings.Source, Race.BotCount));
        Assert.Contains(problem, Assert.Single(TakeProblems()));
    }

    [Theory]
    [InlineData("""{"power_play_hard_win_points": 0}""", "a hard level win doesn't score")]
    [InlineData("""{"power_play_session_cutoff_minutes": 5, "power_play_session_duration_minutes": 6}""", "cut short by midnight")]
    [InlineData("""{"power_play_bot_names": ["Ann"]}""", "only 1 bot names for 4 rivals")]
    [InlineData("""{"power_play_bot_count": 1, "power_play_rank_rewards": [{"r": [{"a": 1}]}, null, null]}""", "ranks past 2")]
    [InlineData("""{"power_play_bot_tiers": [{"max_level": 9}, {"min_level": 12}]}""", "levels in between race bot tier 2")]
    [InlineData("""{"power_play_bot_tiers": [{"bots": [{"progress": [0]}]}]}""", "bot tier 1 bot 1 has no positive progress")]
    public void A_doubtful_document_is_warned_of(string json, string expected)
    {
        List<string> warnings = [];
        PowerPlaySettings.Validate(LenientJson.Read<PowerPlayBundleDto>(json)!, [], warnings);
        Assert.Contains(warnings, warning => warning.Contains(expected));
    }

    [Fact]
    public void What_we_ship_has_neither_problems_nor_warnings()
    {
        List<string> findings = [];
        PowerPlaySettings.Validate(Assets.Load<PowerPlayConfig>("features/power-play/Config").Document, findings, findings);
        Assert.Empty(findings);
    }

    [Fact]
    public void A_session_is_reported_under_one_run_from_its_start_to_its_prize()
    {
        SentEvents.Take();
        Join();
        Race.DebugBankHardWin();
        Race.DebugAdjustScore(99);
        string run = $"{Race.WindowId}_{Race.SessionStartMs}";
        Race.DebugEndSessionNow();
        Race.Tick();
        Dismiss();
        Assert.Equal(
            ["user_joined_liveops", "liveops_run_started", "liveops_step_completed", "liveops_progress", "liveops_run_ended",
                "liveops_step_completed"],
            SentEvents.Take().Where(sent => sent.Contains(run)).Select(static sent => sent.Split(' ')[0]));
    }

    [Fact]
    public void A_session_of_an_older_version_gets_its_run_id_without_a_second_start()
    {
        Join();
        string run = $"{Race.WindowId}_{Race.SessionStartMs}", saved = Config.Get(PowerPlayEventController.StateKey, "")!;
        Config.Set(PowerPlayEventController.StateKey, saved.Replace(run, ""), ConfigFlags.Synced);
        SentEvents.Take();
        Race.OnPlayerSaveReset();
        Race.DebugBankWin();
        Assert.Contains(run, Assert.Single(SentEvents.Take()));
    }

    [Fact]
    public void An_open_day_is_announced_at_the_usual_hour_as_long_as_that_is_ahead()
    {
        Later(TimeSpan.FromMilliseconds(Race.WindowRemainingMs + Minute));
        List<NotificationCandidate> candidates = [];
        Assert.Null(new PowerPlayStartNotification().Collect(NotifContext.Capture(), candidates));
        Assert.Equal(NotifContext.LocalNow.Date, Assert.Single(candidates).FireAt.Date);
        Later(TimeSpan.FromMilliseconds(Race.RemainingMs - 2 * Minute));
        Assert.Contains("already passed", new PowerPlayStartNotification().Collect(NotifContext.Capture(), candidates));
    }

    static void Join() => Assert.NotEmpty(Race.StartSession(PowerPlayEventController.JoinSurfaceStartPopup));

    static void Dismiss()
    {
        Race.AcknowledgeResolve();
        Race.GrantWinReward();
    }

    void RaceWith(int score)
    {
        Join();
        Race.DebugAdjustScore(score);
        Later(TimeSpan.FromHours(2));
    }

    void Later(TimeSpan time)
    {
        QuitAndStart(time);
        PassFirstLevelOfLaunch();
        Race.Tick();
    }
}
