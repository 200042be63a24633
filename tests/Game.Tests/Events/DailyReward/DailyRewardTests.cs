using Core.Analytics;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.Lives;
using Core.Shop.Data;
using Engine.Loop;

namespace Game.Tests.Events;

public sealed class DailyRewardTests : LiveOpsTest
{
    const string ConfigKey = "daily_reward_config";

    /// <summary>Coins from 100 to 900, of which only the last can be won first.</summary>
    static readonly string s_pool = PoolOf(0, 0, 0, 0, 0, 0, 0, 0, 5);

    public DailyRewardTests()
    {
        Level = 35;
        Config.Set("RA_SessionCount", 2);
        Config.Set(ConfigKey, s_pool);
        Later(TimeSpan.Zero);
    }

    static DailyRewardEventService Cards => DailyRewardEventService.Instance;

    public static TheoryData<string, string> FaultyDocuments => new()
    {
        { PoolOf(1, 1, 1, 1, 1, 1, 1, 1), "the pool has 8 cards" },
        { PoolOf(0, 0, 0, 0, 0, 0, 0, 0, 0), "every card weighs 0" },
        { PoolOf(1, -1, 1, 1, 1, 1, 1, 1, 1), "card 1 weighs -1" },
        { PoolOf(2_000_000_000, 2_000_000_000, 0, 0, 0, 0, 0, 0, 0), "the weights total 4000000000" },
        { """{"daily_reward_duration_hours": 0}""", "duration 0 hours" },
    };

    [Fact]
    public void Any_card_shows_the_drawn_reward_which_is_paid_once_and_still_shown_after_a_kill()
    {
        int before = Coins;
        Assert.True(Cards.SelectCard(2));
        Assert.Equal(900, Cards.GetCardReward(2)?.Amount);
        Assert.Equal([100, 200, 300, 400, 500, 600, 700, 800, 900], Board().Order());
        KillAndStart();
        Assert.False(Cards.SelectCard(3));
        Assert.Equal(before + 900, Coins);
        Assert.Equal([new Reward(GameResourceType.Coin, 900)], Cards.PendingRevealRewards);
    }

    [Fact]
    public void A_video_buys_one_pick_among_the_cards_that_are_left()
    {
        int before = Coins;
        Cards.SelectCard(2);
        Cards.ConsumePendingRevealRewards();
        Cards.CancelPlayAgain(Cards.BeginPlayAgain());
        Assert.False(Cards.SelectBonusCard(0));
        Assert.True(Cards.CreditPlayAgain(Cards.BeginPlayAgain()));
        Assert.False(Cards.CreditPlayAgain("again") || Cards.SelectBonusCard(2));
        Assert.Equal(2, TakeProblems().Length);

        KillAndStart();
        Assert.True(Cards.SelectBonusCard(0));
        Assert.Equal([0, 100, 200, 300, 400, 500, 600, 700, 800], Board().Order());
        Assert.Equal(before + 900 + Cards.GetCardReward(0)?.Amount, Coins);
        Cards.ConsumePendingRevealRewards();
        Assert.True(Cards.IsWaitingForNextStart);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // the cards are switched off instead
    public void A_second_card_that_a_video_has_paid_for_outlasts_the_day(bool isNextDay)
    {
        int before = Coins;
        Cards.SelectCard(2);
        Assert.True(Cards.CreditPlayAgain(Cards.BeginPlayAgain()));
        Assert.Equal((before + 900, 1), (Coins, Cards.OwedCount));
        if (isNextDay) Later(TimeSpan.FromDays(1));
        else Config.Set("daily_reward_enabled", false);
        Cards.Tick();
        Assert.Equal((2, 0), (Cards.PendingRevealRewards.Count, Cards.OwedCount));
        Assert.Equal(before + Cards.PendingRevealRewards.Sum(static reward => reward.Amount), Coins);
    }

    [Fact]
    public void Minutes_start_when_they_are_shown()
    {
        string minutes = $"\"t\": {(int)GameResourceType.InfiniteLives}, \"a\": 30";
        Config.Set(ConfigKey, s_pool.Replace("\"t\": 0, \"a\": 900", minutes));
        Cards.DebugResetEvent();
        Cards.SelectCard(2);
        Cards.CreditPlayAgain(Cards.BeginPlayAgain());
        Cards.NotifyScreenClosed(animationFinished: true, "x", bonusOfferShown: true);
        Later(TimeSpan.FromDays(1));
        RunFrames(2);
        Assert.Equal((false, 1), (LifeService.Instance.HasUnlimited, Cards.OwedCount));
        Cards.ConsumePendingRevealRewards();
        Assert.Equal((true, 0), (LifeService.Instance.HasUnlimited, Cards.OwedCount));
    }

    [Fact]
    public void A_day_is_played_once_and_its_completion_waits_for_its_end()
    {
        Config.Set("ab_dailyreward_adpick_enabled", false);
        Cards.DebugResetEvent();
        SentEvents.Take();
        Cards.SelectCard(0);
        Cards.ConsumePendingRevealRewards();
        Assert.Equal(["liveops_step_completed"], Reports());
        Later(TimeSpan.FromMinutes(1));
        Assert.False(Cards.HasActiveEvent);

        MoveClock(TimeSpan.FromDays(1));
        Cards.Tick();
        Assert.Equal(["liveops_completed", "liveops_start", "user_joined_liveops"], Reports());
    }

    [Fact]
    public void Time_does_not_run_out_while_the_board_is_open()
    {
        Cards.NotifyScreenOpened(OpenCause.Manual);
        Cards.SetScreenOpen(true);
        MoveClock(TimeSpan.FromDays(1));
        Cards.Tick();
        Assert.True(Cards.CanSelectCard);
        Cards.NotifyScreenClosed(animationFinished: true, "x", bonusOfferShown: false);
        Assert.False(Cards.CanSelectCard);
        Cards.AcknowledgeResults();
        Assert.True(Cards.CanSelectCard && Cards.HasActiveEvent);
    }

    [Fact]
    public void An_older_save_gets_its_cards_and_a_pick_that_was_never_paid()
    {
        int before = Coins;
        Config.Set(DailyRewardEventService.StateKey,
            $$"""{"EventId": "drw_1", "EndMs": {{Cards.EndMs}}, "WonRewardIndex": 3, "SelectedCardIndex": 0}""",
            ConfigFlags.Synced);
        Later(TimeSpan.Zero);
        KillAndStart();
        int paid = Coins - before;
        Config.Set(ConfigKey, "");
        int shipped = CoinsIn([DailyRewardEventConfig.Settings.Cards[3].Reward!]);
        Assert.Equal((shipped, 1, true), (paid, Cards.ContentVersion, Cards.HasPendingRevealRewards));
    }

    [Theory]
    [InlineData(DailyRewardEventService.StateKey, ConfigFlags.Synced)]
    [InlineData(DailyRewardEventService.PendingCompletedKey, ConfigFlags.NoSync)]
    public void A_damaged_record_is_dropped_with_one_warning(string key, uint flags)
    {
        Config.Set(key, "{", flags);
        Later(TimeSpan.Zero);
        Assert.Equal((true, 1), (Cards.CanSelectCard, TakeProblems().Length));
    }

    [Theory]
    [MemberData(nameof(FaultyDocuments))]
    public void A_faulty_document_gives_way_to_the_shipped_pool(string json, string problem)
    {
        Config.Set(ConfigKey, json);
        Assert.Equal(LiveOpsConfigSource.Asset, DailyRewardEventConfig.Settings.Source);
        Assert.Contains(problem, Assert.Single(TakeProblems()));
    }

    [Fact]
    public void The_shipped_pool_passes_the_checks_of_a_document()
    {
        List<string> findings = [];
        DailyRewardSettings.Validate(DailyRewardEventConfig.RewardConfig!.Document, findings, findings);
        Assert.Empty(findings);
    }

    static string PoolOf(params int[] weights)
    {
        var cards = weights.Select(static (weight, i) => $$"""{"t": 0, "a": {{100 * (i + 1)}}, "w": {{weight}}}""");
        return $$"""{"daily_reward_cards": [{{string.Join(",", cards)}}]}""";
    }

    static IEnumerable<long> Board() => Enumerable.Range(0, 9).Select(card => Cards.GetCardReward(card)?.Amount ?? 0);

    static IEnumerable<string> Reports() =>
        SentEvents.Take().Where(sent => sent.Contains("drw_")).Select(sent => sent.Split(' ')[0])
            .Where(name => name.Contains("liveops"));

    void Later(TimeSpan time)
    {
        QuitAndStart(time);
        PassFirstLevelOfLaunch();
        Cards.Tick();
    }
}
