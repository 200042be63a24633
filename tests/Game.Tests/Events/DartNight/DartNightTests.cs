using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.Shop.Data;

namespace Game.Tests.Events;

public sealed class DartNightTests : LiveOpsTest
{
    public DartNightTests()
    {
        Level = 55;
        PassFirstLevelOfLaunch();
        Darts.Join("manual");
    }

    static DartNightService Darts => DartNightService.Instance;

    [Fact]
    public void Wins_in_a_row_earn_more_until_a_level_is_lost()
    {
        Assert.Equal([1, 2, 3, 4, 5, 5], Enumerable.Range(0, 6).Select(_ => Win()).ToArray());
        Darts.OnLevelFailed();
        Assert.Equal((1, 21), (Win(), Darts.PlayerScore));
    }

    [Fact]
    public void A_step_is_paid_once_and_only_when_it_is_reached()
    {
        int before = Coins;
        Give(5);
        Darts.ClaimStep(0);
        Darts.ClaimStep(1);
        KillAndStart();
        Darts.ClaimStep(0);
        Assert.Equal(before + CoinsIn(DartNightConfig.Settings.Steps[0].Rewards), Coins);
    }

    [Fact]
    public void The_end_pays_the_rank_and_the_steps_that_were_left()
    {
        var (before, night) = (Coins, Darts.EventId);
        Give(30000);
        QuitAndStart(TimeSpan.FromDays(9));
        Assert.True(Darts.HasUnseenResults && !Darts.HasActiveEvent);

        PassFirstLevelOfLaunch();
        Darts.ClaimEndReward();
        Darts.ClaimEndReward();
        var tables = DartNightConfig.Settings;
        int prizes = CoinsIn([tables.RankRewards[0].Rewards, .. tables.Steps.Select(static step => step.Rewards)]);
        Assert.Equal((before + prizes, 1), (Coins, Variable.Get<IntVariable>("dart_night_wins").Value));
        Assert.True(Darts.NeedsStartIntro && Darts.EventId != night && Darts.PlayerScore == 0);
    }

    [Fact]
    public void A_night_that_nobody_has_joined_makes_room_for_the_next_without_a_result()
    {
        Darts.DebugResetEvent();
        string night = Darts.EventId;
        MoveClock(TimeSpan.FromMilliseconds(Darts.RemainingMs));
        Darts.Join("manual");
        Assert.True(Darts.Joined && Darts.HasActiveEvent && Darts.EventId != night);
    }

    [Fact]
    public void Bots_play_the_same_night_whether_it_is_watched_or_not()
    {
        string start = Config.Get(DartNightService.StateKey, "")!;
        for (int i = 0; i < 100; i++)
        {
            MoveClock(TimeSpan.FromMinutes(7));
            Darts.GetPlayerRank();
        }

        var watched = Darts.GetLeaderboard();
        Config.Set(DartNightService.StateKey, start, ConfigFlags.Synced);
        Darts.OnPlayerSaveReset();
        Assert.Equal(watched, Darts.GetLeaderboard());
        Assert.Equal((21, true), (watched.DistinctBy(entry => entry.Name).Count(), watched[0].Score > 0));
    }

    [Fact]
    public void Rivals_earn_their_darts_throughout_the_night_but_none_in_its_last_seconds()
    {
        int LeadAfter(int minutes)
        {
            MoveClock(TimeSpan.FromMinutes(minutes));
            return Darts.GetLeaderboard()[0].Score;
        }

        int early = LeadAfter(10), half = LeadAfter(20), late = LeadAfter(29);
        Assert.True(early < half && half < late, $"{early}, {half}, {late}");
        MoveClock(TimeSpan.FromSeconds(50));
        var last = Darts.GetLeaderboard();
        MoveClock(TimeSpan.FromSeconds(10));
        Assert.Equal(last, Darts.GetLeaderboard());
    }

    [Theory]
    [InlineData("{broken", 1)]
    [InlineData("""{"EventId":null,"Bots":null}""", 0)]
    [InlineData("""{"EventId":"dn_1","StartMs":1767607200000,"EndMs":1777607200000,"ClaimedSteps":null,"Bots":null}""", 0)]
    public void A_damaged_or_old_state_still_gives_a_night(string state, int warnings)
    {
        Config.Set(DartNightService.StateKey, state, ConfigFlags.Synced);
        Darts.OnPlayerSaveReset();
        Darts.Join("manual");
        Assert.Equal((1, DartNightConfig.Settings.Steps[^1].TargetScore, warnings), (Win(), Darts.MaxProgress, TakeProblems().Length));
    }

    [Theory]
    [InlineData("""{"dart_night_unlock_level":0}""", 1, null)]
    [InlineData("""{"dart_night_unlock_level":9,"dart_night_multipliers":[]}""", 55, "ladder is empty")]
    [InlineData("""{"dart_night_unlock_level":9,"dart_night_steps":[{"s":10},{"s":10}]}""", 55, "step 1 targets 10")]
    [InlineData("""{"dart_night_rank_rewards":[{"r":[{"t":99,"a":5}]}]}""", 55, "rank 1 reward 0 is type 99")]
    [InlineData("[", 55, "Failed to parse")]
    public void A_document_with_any_problem_is_rejected_whole_and_reported_once(string json, int unlockLevel, string? problem)
    {
        Config.Set("dart_night_config", json);
        Assert.Equal((unlockLevel, unlockLevel), (Darts.UnlockLevel, Darts.UnlockLevel));
        if (problem != null) Assert.Contains(problem, Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_running_night_keeps_its_tables()
    {
        Config.Set("dart_night_config", """{"dart_night_multipliers":[7]}""");
        Assert.Equal(1, Win());
        Darts.DebugResetEvent();
        Darts.Join("manual");
        Assert.Equal(7, Win());
    }

    [Fact]
    public void A_tick_with_nothing_due_allocates_nothing()
    {
        Assert.Equal(0, Allocations.OfRepeating(static () =>
        {
            Darts.Tick();
            _ = (Darts.IsUnlocked, Darts.GetPlayerRank(), Darts.GetClaimableSteps(), LiveOpsAssetService.IsReady(Darts.FeatureKey));
        }));
    }

    static int Win()
    {
        var rewards = new List<Reward>();
        Darts.Contribute(55, rewards);
        EconomyService.Instance.Grant(rewards, EconomyTransaction.For("level_end", PaymentMethod.Free));
        return Darts.LastWinPoints;
    }

    static void Give(int darts) =>
        EconomyService.Instance.Grant(GameResourceType.DartToken, darts, EconomyTransaction.For("test", PaymentMethod.Free));
}
