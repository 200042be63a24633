using System.Text;
using System.Text.Json;
using Core.LiveOps.BrumoLeague;
using static Core.LiveOps.BrumoLeague.BrumoLeagueTier;

namespace Game.Tests.Events;

public sealed class BrumoLeagueLobbyTests : GameTest
{
    const long Hour = TimeSpan.MillisecondsPerHour, Week = 168 * Hour;

    public BrumoLeagueLobbyTests() => BrumoLeagueConfig.Tuning =
        new() { Leagues = [new() { Tier = Gold, LobbySize = 20, PromoteCount = 3, DemoteCount = 10 }] };

    [Fact]
    public void A_week_ends_the_same_whether_it_is_followed_or_caught_up()
    {
        Tune("""{"promoteAt":40,"demoteAt":30}""");
        var (followed, caughtUp) = (NewWeek(), NewWeek());
        for (long now = 0; now < Week + Hour; now += 7 * TimeSpan.MillisecondsPerMinute) BrumoLeagueLobby.Simulate(followed, now);
        BrumoLeagueLobby.Simulate(caughtUp, 5 * Week);
        Assert.Equal(BrumoLeagueLobby.BuildRanking(caughtUp, "", 0, 0), BrumoLeagueLobby.BuildRanking(followed, "", 0, 0));
    }

    [Theory]
    [InlineData(40, BrumoLeagueOutcome.RankUp)]
    [InlineData(29, BrumoLeagueOutcome.RankDown)]
    public void The_two_lines_decide_the_zone(int points, BrumoLeagueOutcome zone)
    {
        Tune("""{"promoteAt":40,"demoteAt":30}""");
        var week = NewWeek();
        BrumoLeagueLobby.Simulate(week, Week);
        week.Points = points;
        int rank = BrumoLeagueLobby.GetPlayerRank(week);
        Assert.Equal(zone, BrumoLeagueLobby.ResolveZone(week, rank));
        Assert.True(BrumoLeagueLobby.BuildRanking(week, "", 0, 0)[rank - 1].IsPlayer);
    }

    [Theory]
    [InlineData(60, 0, 0, 24)]
    [InlineData(60, 600, 0, 15)]
    [InlineData(60, 0, 480, 17)]  // 16 before the night, and one as the next day begins
    [InlineData(0, 0, 2000, 1)]
    public void A_bot_keeps_its_cooldown_its_warm_up_and_its_night(int cooldown, int warmup, int night, int points)
    {
        Tune($$"""
            {"midBots":[{"Progress":[1],"Weights":[1],"CooldownMinutes":{{cooldown}},"WarmupMinutes":{{warmup}},
              "NightShiftMinutes":{{night}}}]}
            """);
        var week = NewWeek();
        foreach (var bot in week.Bots) bot.Cfg!.WarmupMinutes = warmup;
        BrumoLeagueLobby.Simulate(week, 24 * Hour);
        Assert.All(week.Bots, bot => Assert.Equal(points, bot.Points));
    }

    [Fact]
    public void Bots_with_the_same_behaviour_score_at_different_times()
    {
        var week = NewWeek();
        int most = 0;
        for (long now = 0; now < Week; now += Hour / 12)
        {
            int[] before = [.. week.Bots.Select(static bot => bot.Points)];
            BrumoLeagueLobby.Simulate(week, now);
            most = Math.Max(most, week.Bots.Where((bot, i) => bot.Points > before[i]).Count());
        }

        Assert.InRange(most, 1, 5);
    }

    [Theory]
    [InlineData("{}", 20, 3, 10)]
    [InlineData("""{"lobbySize":250,"promote":300}""", 200, 200, 0)]
    [InlineData(""" {"LOBBYSIZE":1,"promote":1,"demote":5}""", 2, 1, 1)]
    public void A_tuning_is_bounded_however_it_is_packed(string json, int size, int promote, int demote)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(json);
        foreach (string text in
            new[] { json, Convert.ToBase64String(bytes), Convert.ToBase64String(CompressionUtility.Compress(bytes)) })
        {
            Tune(text);
            var league = BrumoLeagueConfig.GetLeague(Gold);
            Assert.Equal((size, promote, demote), (league.LobbySize, league.PromoteCount, league.DemoteCount));
        }
    }

    [Fact]
    public void A_tuning_that_unpacks_without_end_is_refused()
    {
        Tune(Convert.ToBase64String(CompressionUtility.Compress(Encoding.UTF8.GetBytes("""{"lobbySize":5}""".PadRight(2 << 20)))));
        Assert.Equal(20, BrumoLeagueConfig.GetLeague(Gold).LobbySize);
        Assert.Equal(2, TakeProblems().Length);
    }

    [Fact]
    public void Single_settings_win_over_the_tuning_and_that_over_the_asset()
    {
        BrumoLeagueConfig.Tuning = new()
        {
            Leagues =
            [
                new()
                {
                    Tier = Gold, LobbySize = 12, DemoteCount = 2, RankRewards = [new() { Rewards = [BrumoLeagueConfig.Coin(7)] }]
                }
            ],
        };
        Tune("""{"promote":5,"demote":3}""");
        Config.Set("brumo_league_gold_promote", 6);
        var league = BrumoLeagueConfig.GetLeague(Gold);
        Assert.Equal((12, 6, 3), (league.LobbySize, league.PromoteCount, league.DemoteCount));
        Assert.Equal((7, 0), (BrumoLeagueConfig.GetRankReward(Gold, 1)[0].Amount, BrumoLeagueConfig.GetRankRewardCount(Bronze)));

        Tune("""{"rankRewards":[null,[{"Type":0,"Amount":9}]]}""");
        Assert.Equal([0, 1, 0], Enumerable.Range(1, 3).Select(static rank => BrumoLeagueConfig.GetRankReward(Gold, rank).Length));
    }

    [Theory]
    [InlineData(2, 7, 10)]
    [InlineData(-3, 1, 0)]
    [InlineData(int.MaxValue, 2, int.MaxValue)]
    public void Points_for_a_win_stay_within_bounds(int perWin, int difficulty, int points) =>
        Assert.Equal(points, BrumoLeagueConfig.PointsForWin(new() { PointsPerWin = perWin, MultiplierEnabled = true }, difficulty));

    [Theory]
    [InlineData(Gold, 5, 5, 5, 16)]
    [InlineData(Bronze, 5, 5, 5, -1)]
    [InlineData(Prestige, 5, 5, -1, 15)]
    [InlineData(Gold, 15, 15, -1, -1)]
    public void Banners_mark_the_zones_that_lead_somewhere(BrumoLeagueTier tier, int promote, int demote, int upper, int lower)
    {
        var table = new BrumoLeagueTable(BrumoLeagueLobby.BuildRanking(NewWeek(), "", 0, 0), tier, promote, demote);
        Assert.Equal((upper, lower), (table.PromoteBannerIndex, table.DemoteBannerIndex));
    }

    static void Tune(string text) =>
        Config.Set("brumo_league_config", JsonSerializer.Serialize(new { brumo_league_tuning_gold = text }));

    static BrumoLeagueState NewWeek()
    {
        var state =
            new BrumoLeagueState
            {
                Tier = Gold,
                EventId = "bl_0",
                EndMs = Week,
                League = BrumoLeagueConfig.CaptureLeagueSnapshot(Gold)
            };
        BrumoLeagueLobby.GenerateBots(state, Gold, state.EventId);
        return state;
    }
}
