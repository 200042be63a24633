using Core.LiveOps.StepOffer;
using Core.Lives;
using Core.Shop;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

public sealed class StepOfferTests : LiveOpsTest
{
    public StepOfferTests()
    {
        Level = 31;
        MoveClock(TimeSpan.FromMilliseconds(Offer.NextWindowStartMs - TimeUtility.UnixMilliseconds));
        Play();
    }

    static StepOfferService Offer => StepOfferService.Instance;

    static PurchaseDelivery FirstPurchase() => PurchaseDelivery.Simulated(StepOfferConfig.Settings.Steps[2].ProductId);

    static void Play()
    {
        PassFirstLevelOfLaunch();
        Offer.Tick();
        Offer.AcknowledgeEmptyResults();
    }

    static void ClaimFree(params int[] steps) => Array.ForEach(steps, static step => Offer.ClaimFreeStep(step, isAutoClaim: false));

    [Fact]
    public void What_we_ship_gives_no_warning() => Offer.ValidateStepProducts();

    static void ClaimEverything()
    {
        foreach (var (index, step) in Offer.Steps.Index())
        {
            if (step.Kind == StepOfferRewardKind.IAP) Offer.ClaimIAPStep(index, delivery: null);
            else ClaimFree(index);
        }
    }

    [Fact]
    public void A_ladder_that_is_killed_after_its_last_claim_is_cleared()
    {
        ClaimEverything();
        KillAndStart();
        Play();
        Assert.False(Offer.HasActiveEvent);
    }

    [Fact]
    public void Steps_are_claimed_once_in_order_and_as_their_own_kind()
    {
        int before = Coins;
        ClaimFree(1, -1, 0);
        KillAndStart();
        ClaimFree(0, 1, 2, 3);

        Assert.Equal((before + 50, 2), (Coins, Offer.GetEffectiveProgress()));
        Assert.Contains(TakeProblems(), static problem => problem.Contains("step 2 is IAP, expected Free"));
    }

    [Theory]
    [InlineData(0, 3)]
    [InlineData(5, 0)]    // over and cleared
    [InlineData(7, 0)]    // next week's ladder runs
    public void A_purchase_is_paid_once_whenever_it_comes(int days, int progress)
    {
        ClaimFree(0, 1);
        var (before, delivery) = (Coins, FirstPurchase());
        MoveClock(TimeSpan.FromDays(days));
        Play();
        for (int i = 0; i < 2; i++)
        {
            ShopProductRegistrar.TryGrantCatalogueRow(delivery);
            KillAndStart();
        }

        Assert.Equal((before + 600, progress), (Coins, Offer.GetEffectiveProgress()));
        TakeProblems();
    }

    [Theory]
    [InlineData(true, 4)]
    [InlineData(false, 2)]
    public void Switched_off_it_pays_the_free_steps_behind_a_bought_one(bool buys, int progress)
    {
        ClaimFree(0, 1);
        if (buys) ShopProductRegistrar.TryGrantCatalogueRow(FirstPurchase());
        Config.Set("step_offer_enabled", false);
        Offer.Tick();
        Assert.Equal(progress, Offer.GetEffectiveProgress());
    }

    [Fact]
    public void Endless_lives_that_come_when_it_is_switched_off_begin_when_they_are_shown()
    {
        ClaimFree(0, 1);
        Offer.ClaimIAPStep(2, delivery: null);
        ClaimFree(3);
        Offer.ClaimIAPStep(4, delivery: null);
        LifeService.Instance.DebugStopUnlimited();
        Config.Set("step_offer_enabled", false);
        Offer.Tick();
        Assert.Equal((false, true), (LifeService.Instance.HasUnlimited, LifeService.Instance.HasPendingUnlimited));
    }

    [Fact]
    public void A_bought_step_counts_though_the_player_has_its_goods_already()
    {
        Config.Set(StepOfferBundle.Document.Key, $$"""
            {"step_offer_steps":[{"k":1,"p":"{{StepOfferConfig.Settings.Steps[2].ProductId}}","r":[{"t":6,"a":1}]},{"k":0,"r":[{"t":0,"a":5}]}]}
            """);
        Offer.DebugResetEvent();
        AppLovinMaxService.Instance.SetAdsRemoved();
        Assert.True(Offer.ClaimIAPStep(0, delivery: null));
        Assert.Equal((1, 1), (Offer.GetEffectiveProgress(), Offer.OwedCount));
    }

    [Fact]
    public void Last_weeks_purchase_delivered_again_leaves_this_weeks_step_for_sale()
    {
        var delivery = FirstPurchase();
        ClaimFree(0, 1);
        ShopProductRegistrar.TryGrantCatalogueRow(delivery);
        ClaimFree(3);
        MoveClock(TimeSpan.FromDays(7));
        Play();
        ClaimFree(0, 1);
        ShopProductRegistrar.TryGrantCatalogueRow(delivery);

        Assert.Equal(2, Offer.GetEffectiveProgress());
        TakeProblems();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Only_a_buyer_is_owed_free_steps_after_the_end(bool buys)
    {
        if (buys)
        {
            ClaimFree(0, 1);
            ShopProductRegistrar.TryGrantCatalogueRow(FirstPurchase());
        }

        Offer.DebugEndEventNow();
        Assert.Equal(buys, Offer.HasResultsToPresent);

        // The menu shows those that were left on the ladder.
        PaidUnseen.Take();
        Offer.AcknowledgeResults();
        Assert.Equal(buys, !PaidUnseen.IsEmpty);

        // The window that was completed isn't joined again, and nothing is paid without an offer.
        int before = Coins;
        ClaimFree(0);
        Assert.Equal((true, before), (Offer.IsWaitingForNextStart, Coins));
        Assert.Single(TakeProblems());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_video_pays_after_the_end_only_if_it_began_before(bool beganInTime)
    {
        Config.Set(StepOfferConfig.AdLadderVersionKey, 2);
        Offer.DebugResetEvent();
        int before = Coins;
        if (beganInTime) Assert.True(Offer.BeginAdStep(0));
        MoveClock(TimeSpan.FromDays(1));

        Assert.Equal(beganInTime, Offer.ClaimAdStep(0));
        Assert.Equal(before + (beganInTime ? 30 : 0), Coins);
        TakeProblems();
    }

    [Fact]
    public void Whoever_has_seen_the_videos_never_gets_the_classic_ladder_back()
    {
        Config.Set(StepOfferConfig.AdLadderVersionKey, 1);
        Offer.DebugResetEvent();
        Offer.MarkAdVariantSeen();
        Config.Set(StepOfferConfig.AdLadderVersionKey, 0);
        KillAndStart();
        MoveClock(TimeSpan.FromDays(1));
        Play();

        Assert.Equal((true, false), (Offer.IsClassicSuppressed, Offer.HasActiveEvent));
    }

    [Theory]
    [InlineData("""{"step_offer_unlock_level":0}""", null)]
    [InlineData("""{"step_offer_start_hour":24}""", "start hour 24 — must be 0..23")]
    [InlineData("""{"step_offer_steps":[{"k":7}]}""", "step 0 is kind 7")]
    [InlineData("""{"step_offer_steps":[{"k":1,"p":"x","r":[{"t":0,"a":1}]}]}""", "step 0 sells 'x'")]
    [InlineData("""{"step_offer_steps":[{"k":1,"p":"a","r":[{"t":0,"a":1}]},{"k":1,"p":"a","r":[{"t":0,"a":1}]}]}""",
        "steps 0 and 1 both")]
    [InlineData("""{"step_offer_ad_ladders":[[{"k":0}]]}""", "ad ladder 1 (step_offer_ad_ladder_version 1) step 0 is Free")]
    public void One_problem_rejects_a_document(string json, string? problem)
    {
        var settings = StepOfferSettings.Resolve(StepOfferBundle.Document.Parse(json), null, static product => product == "a");

        Assert.Equal((problem == null ? 1 : 31, 33), (settings.UnlockLevel, settings.Steps.Count));
        if (problem != null) Assert.StartsWith(problem, Assert.Single(settings.RejectionProblems));
    }

    [Theory]
    [InlineData("{broken", 0)]
    [InlineData("""{"EventId":"so_1","EndMs":1,"Progress":2,"StepGrantIds":null}""", 2)]    // from before ladders were saved
    public void A_damaged_or_old_save_gives_a_warning_and_a_ladder(string state, int progress)
    {
        Config.Set(StepOfferService.StateKey, state, ConfigFlags.Synced);
        QuitAndStart();

        Assert.Equal((33, progress), (Offer.StepCount, Offer.GetEffectiveProgress()));
        Assert.Single(TakeProblems());
    }
}
