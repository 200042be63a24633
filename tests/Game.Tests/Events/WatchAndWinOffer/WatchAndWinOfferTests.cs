using Core.LiveOps.WatchAndWinOffer;

namespace Game.Tests.Events;

public sealed class WatchAndWinOfferTests : LiveOpsTest
{
    const string ConfigKey = "watch_and_win_offer_config";

    public WatchAndWinOfferTests()
    {
        Level = 17;
        Play();
    }

    static WatchAndWinOfferService Offer => WatchAndWinOfferService.Instance;

    static void Play()
    {
        PassFirstLevelOfLaunch();
        Offer.Tick();
    }

    static WatchAndWinOfferAdPayout Watch()
    {
        Assert.True(Offer.BeginAd("attempt", null));
        return Offer.RegisterAdWatched();
    }

    [Fact]
    public void What_we_ship_gives_no_warning() => WatchAndWinOfferConfig.Validate();

    [Fact]
    public void The_bank_survives_a_crash_and_is_paid_once()
    {
        int before = Coins, prizes = CoinsIn(Offer.GetStepRewards(0), Offer.GetStepRewards(1));
        Watch();
        Watch();
        KillAndStart();
        Assert.Equal((before, prizes), (Coins, Assert.Single(Offer.GetBankedRewardsAggregated()).Amount));

        for (int i = 0; i < 2; i++)
        {
            Offer.ClaimBankedRewards(isAutoClaim: false);
            KillAndStart();
        }

        Assert.Equal((before + prizes, 1), (Coins, Offer.AdsToNextStep));
    }

    [Fact]
    public void A_video_holds_its_day_and_the_bank_holds_the_next()
    {
        string? day = Offer.EventId;
        Offer.BeginAd("attempt", null);
        MoveClock(TimeSpan.FromDays(1));
        Offer.Tick();
        Assert.Equal((day, false), (Offer.RegisterAdWatched().EventId, Offer.HasEvent));

        Offer.ClaimBankedRewards(isAutoClaim: true);
        Offer.Tick();
        Assert.Equal((true, 0), (Offer.NeedsAutoShow, Offer.AdsWatched));
    }

    [Fact]
    public void The_switch_stops_only_later_days()
    {
        Config.Set("ab_watchandwinoffer_enabled", false);
        Watch();
        MoveClock(TimeSpan.FromDays(1));
        Offer.Tick();
        Assert.True(Offer.IsFeatureEnabled, "or the bank's flow would never run");

        Offer.ClaimBankedRewards(isAutoClaim: true);
        Offer.Tick();
        Assert.False(Offer.HasEvent);
    }

    [Fact]
    public void A_finished_day_is_reported_as_settled_once_when_it_is_paid()
    {
        SentEvents.Take();
        for (int i = 0; i < 3; i++) Watch();
        Assert.False(Offer.CanWatchAd);
        Offer.ClaimBankedRewards(isAutoClaim: false);
        MoveClock(TimeSpan.FromDays(1));
        Offer.Tick();

        Assert.Contains("all_steps_claimed", Assert.Single(SentEvents.Take(), static sent =>
            sent.Contains("watch_and_win_v1") && (sent.StartsWith("offer_settled") || sent.StartsWith("offer_expired"))));
    }

    [Theory]
    [InlineData("[]", true)]
    [InlineData("""[{"n":2,"r":[{"t":99,"a":1},{"t":0,"a":5}]}]""", true)]
    [InlineData("""[{"n":1,"r":[{"t":0,"a":0}]}]""", false)]
    [InlineData("""[{"n":3,"r":[{"t":0,"a":5}]},{"n":3,"r":[{"t":0,"a":5}]}]""", false)]
    [InlineData("[null]", false)]
    public void A_ladder_that_cannot_run_starts_no_day_and_says_why(string steps, bool runs)
    {
        Config.Set(ConfigKey, $$"""{"watch_and_win_offer_steps":{{steps}}}""");
        Offer.DebugResetEvent();
        WatchAndWinOfferConfig.Validate();

        Assert.Equal((runs, runs), (Offer.HasActiveEvent, !TakeProblems().Any()));
    }

    [Fact]
    public void The_bank_of_an_old_save_is_paid()
    {
        Config.Set(WatchAndWinOfferService.StateKey,
            """{"BankedSteps":[null],"Steps":null,"BankedRewards":[{"Type":0,"Amount":70},null]}""",
            ConfigFlags.Synced);
        QuitAndStart();
        int before = Coins;
        Offer.ClaimBankedRewards(isAutoClaim: true);

        Assert.Equal((before + 70, false), (Coins, Offer.HasBankedRewards));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 50)]
    [InlineData(2, 100)]
    [InlineData(3, 166.7)]
    [InlineData(9, 300)]
    public void The_bar_moves_evenly_from_node_to_node(int ads, double width) =>
        Assert.Equal(width, WatchAndWinOfferScreen.FillWidthForAds([(2, 100), (5, 300)], ads), precision: 1);
}
