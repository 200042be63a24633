using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using static Core.LiveOps.BrumoLeague.BrumoLeagueResultStage;
using static Core.LiveOps.BrumoLeague.BrumoLeagueTier;

namespace Game.Tests.Events;

public sealed class BrumoLeagueServiceTests : LiveOpsTest
{
    static readonly TimeSpan s_week = TimeSpan.FromDays(7);

    /// <summary>Each test begins an hour into a week, with a player who is one level short of the league.</summary>
    public BrumoLeagueServiceTests()
    {
        Level = 65;
        long now = Foundation.Timing.TimeUtility.UnixMilliseconds;
        Later(TimeSpan.FromMilliseconds(BrumoLeagueConfig.GetSchedule().Resolve(now).NextStartMs - now) + TimeSpan.FromHours(1));
    }

    static BrumoLeagueService League => BrumoLeagueService.Instance;

    [Fact]
    public void Wins_score_by_the_table_of_the_week_but_not_the_one_that_opens_it()
    {
        Level = 66;
        League.OnLevelWon(65, LevelDifficulty.Hard);
        Assert.Equal((true, 0, 0), (League.HasActiveLobby, League.Points, League.PointsAtStake));

        Config.Set("brumo_league_points_per_win", 50);
        foreach (var difficulty in Enum.GetValues<LevelDifficulty>()) League.OnLevelWon(66, difficulty);
        League.AcknowledgeIntro();
        KillAndStart();
        Assert.Equal((9, 1), (League.Points, League.PointsAtStake));
    }

    [Theory]
    [InlineData(Gold, 1000, 0, Platinum, 800, false)]
    [InlineData(Gold, 1, 0, Silver, 0, false)]
    [InlineData(Prestige, 9000, 0, Prestige, 5500, false)]
    [InlineData(Bronze, 1, 0, Bronze, 0, false)]
    [InlineData(Gold, 0, 0, Silver, 0, false)]       // took no part
    [InlineData(Gold, 1000, 2, Silver, 800, true)]   // promoted, then away
    [InlineData(Gold, 0, 5, Bronze, 0, false)]
    [InlineData(Diamond, 0, 900, Gold, 0, false)]    // set aside after two weeks
    public void A_week_and_those_missed_after_it_decide_tier_and_prize(
        BrumoLeagueTier from, int points, int missed, BrumoLeagueTier to, int prize, bool rewardsFirst)
    {
        int before = Coins;
        Play(from, points);
        QuitAndStart(s_week * (1 + missed));
        Assert.Equal((EventScreen, from, rewardsFirst), (League.ResultStage, League.DisplayTier, League.ResultRewardsFirst));

        // Every step is tried at every stage, and the game is killed after each.
        Action[] steps =
        [
            () => League.AcknowledgeResultsScreen(), () => League.AcknowledgeRewardsPopup(isAutoClaim: false),
            () => League.AcknowledgeFinishPopup(isAutoClaim: false), () => League.AcknowledgeNewLeagueScreen(),
        ];
        foreach (var step in steps.Reverse().Concat(steps).Concat(steps))
        {
            step();
            KillAndStart();
        }

        Later(TimeSpan.Zero);
        Assert.Equal((to, before + prize, None), (League.Tier, Coins, League.ResultStage));
        Assert.Equal((true, 0, (int)to + 1), (League.HasActiveLobby, League.Points, League.CurrentLeague));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // it couldn't be shown, so the week begins anew
    public void A_result_that_is_left_for_a_week_is_paid_unseen(bool wasOffline)
    {
        int before = Coins;
        Play(Bronze, 1000);
        Later(s_week);
        Later(s_week - TimeSpan.FromHours(1));
        Assert.Equal((EventScreen, before), (League.ResultStage, Coins));
        if (wasOffline)
        {
            string state = Config.Get(BrumoLeagueService.StateKey, "");
            Config.Set(BrumoLeagueService.StateKey, state.Replace("WentOffline\":false", "WentOffline\":true"), ConfigFlags.Synced);
            Later(s_week - TimeSpan.FromHours(1));
            Assert.Equal((EventScreen, before), (League.ResultStage, Coins));
            Later(s_week - TimeSpan.FromHours(1));
            Assert.Equal((EventScreen, before), (League.ResultStage, Coins));
        }

        Later(TimeSpan.FromHours(2));
        Assert.Equal((None, before + 300, Silver, true), (League.ResultStage, Coins, League.Tier, League.HasActiveLobby));
    }

    [Theory]
    [InlineData(1, 0, Gold, None)]
    [InlineData(1, 1, Silver, FinishPopup)]
    [InlineData(10, 0, Gold, None)]     // plays on Sundays only
    [InlineData(10, 1, Silver, FinishPopup)]
    public void A_week_that_the_player_came_too_late_for_costs_nothing(int lastDays, int missed, BrumoLeagueTier tier,
        BrumoLeagueResultStage stage)
    {
        Play(Silver, 1000);
        Later(s_week + TimeSpan.FromDays(6.5));
        League.FastForwardPendingResult();
        for (int day = 1; day < lastDays; day++) Later(s_week);
        Assert.True(League.IsAwaitingNextWeek);
        Assert.InRange(League.TimeUntilNextWeekMs, 1, TimeSpan.MillisecondsPerDay / 2);

        QuitAndStart(TimeSpan.FromDays(1) + s_week * missed);
        Assert.Equal((tier, stage), (League.Tier, League.ResultStage));
    }

    [Fact]
    public void Two_players_have_other_rivals_in_the_same_week()
    {
        Play(Silver, 1);
        Assert.NotEqual(RivalsOf("Ann"), RivalsOf("Ben"));

        static string[] RivalsOf(string player)
        {
            PlayerProfile.Name = player;
            League.DebugResetEvent();
            return [.. League.GetLobby().Where(static entry => !entry.IsPlayer).Select(static entry => entry.Name).Order()];
        }
    }

    [Fact]
    public void The_table_is_the_same_after_a_restart()
    {
        Play(Gold, 5);
        for (int hour = 0; hour < 50; hour++)
        {
            MoveClock(TimeSpan.FromHours(1));
            League.GetPlayerRank();
        }

        var table = League.GetLobby();
        Assert.Single(table, entry => entry.Name == BrumoLeagueService.PlayerName);
        KillAndStart();
        Assert.Equal(table, League.GetLobby());
    }

    [Fact]
    public void A_new_schedule_holds_without_a_restart()
    {
        Config.Set("brumo_league_config", """{"brumo_league_end_day":4}""");
        Level = 66;
        League.Tick();
        Assert.Equal(TimeSpan.FromDays(3).TotalMilliseconds, League.EndMs - League.StartMs);
    }

    [Theory]
    [InlineData("""{"Tier":9,"Bots":null,"PendingRewards":null,"HasLobby":true}""", Prestige)]
    [InlineData("""{"Tier":2,"EventId":"bl_0","EndMs":5,"Bots":[{"Cfg":{"Progress":null}}],"Participated":true}""", Bronze)]
    public void A_damaged_state_leads_into_a_new_week(string json, BrumoLeagueTier tier)
    {
        Level = 66;
        Config.Set(BrumoLeagueService.StateKey, json, ConfigFlags.Synced);
        Later(TimeSpan.Zero);
        League.FastForwardPendingResult();
        Assert.Equal((tier, true), (League.Tier, League.HasActiveLobby));
    }

    [Theory]
    [InlineData("data", """{"League":3}""", Platinum)]
    [InlineData("data", """{"league":12}""", Prestige)]
    [InlineData("data", "{}", Bronze)]
    [InlineData("no_data", null, Silver)]
    [InlineData("not_modified", null, Silver)]
    public void The_server_names_only_the_first_tier(string code, string? json, BrumoLeagueTier tier)
    {
        League.ApplySeedAnswer(new() { Code = "data", Json = """{"league":1}""", Version = 1 });
        League.ApplySeedAnswer(new() { Code = code, Json = json, Version = 2 });
        Level = 66;
        League.Tick();
        League.ApplySeedAnswer(new() { Code = "data", Json = """{"league":5}""", Version = 3 });
        Assert.Equal(tier, League.Tier);
    }

    [Fact]
    public void A_quiet_frame_allocates_nothing()
    {
        Play(Gold, 5);
        Assert.Equal(0, Allocations.OfRepeating(static () =>
        {
            League.Tick();
            League.GetPlayerRank();
        }));
    }

    static void Play(BrumoLeagueTier tier, int points)
    {
        Level = 66;
        League.DebugSetTier(tier);
        League.DebugAddPoints(points);
    }

    void Later(TimeSpan time)
    {
        QuitAndStart(time);
        MainSequenceService.Instance.ExitInitialPhase();
        League.Tick();
    }
}
