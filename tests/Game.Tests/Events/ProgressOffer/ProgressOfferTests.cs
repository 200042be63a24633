using Core.Analytics;
using Core.LiveOps.ProgressOffer;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

public sealed class ProgressOfferTests : LiveOpsTest
{
    public ProgressOfferTests()
    {
        var stages = new[] { (3, 150), (6, 250), (10, 400), (12, 1000), (15, 1200), (20, 1200), (25, 1400) }
            .Select(static stage => $$"""{"w":{{stage.Item1}},"r":[{"t":0,"a":{{stage.Item2}}}]}""");
        Config.Set("progress_offer_config", $$"""{"progress_offer_stages":[{{string.Join(',', stages)}}]}""");
        Level = 21;
        Play();
        Offer.NotifyScreenOpened(OpenCause.Manual);
    }

    static ProgressOfferService Offer => ProgressOfferService.Instance;

    [Fact]
    public void Stages_are_paid_once_and_only_when_reached_and_bought()
    {
        int before = Coins;
        Win(10);
        Offer.ClaimStage(0);
        Assert.Equal(before, Coins);
        Deliver("a");
        Offer.ClaimStage(2);
        Offer.ClaimStage(3);
        KillAndStart();
        Offer.ClaimStage(2);
        Assert.Equal(before + 400, Coins);
    }

    /// <summary>Three stages are worth the price.</summary>
    [Theory]
    [InlineData(0, false, true)]
    [InlineData(9, false, true)]
    [InlineData(10, false, false)]
    [InlineData(9, true, true)]
    [InlineData(10, true, false)]
    public void It_goes_on_with_the_next_until_it_is_worth_its_price(int wins, bool isPaidJustAfterTheEnd, bool goesOn)
    {
        int before = Coins;
        Win(wins);
        if (!isPaidJustAfterTheEnd) Deliver("a");
        MoveClock(TimeSpan.FromDays(3));
        if (isPaidJustAfterTheEnd) Deliver("a");
        Offer.Tick();
        Assert.Equal(goesOn ? ProgressOfferStatus.GoesOn : ProgressOfferStatus.Complete, Offer.Status);
        Offer.CollectEndedStagesForReveal();
        Offer.ConsumeReveal();
        var track = ProgressOfferConfig.Settings.Stages;
        Assert.Equal(before + CoinsIn(track.Where(stage => stage.TargetWins <= wins).Select(static stage => stage.Rewards)), Coins);
        Assert.Equal(goesOn, JoinNextWindow());
        if (!goesOn) return;
        Win(25 - wins);
        for (int i = 0; i < 7; i++) Offer.ClaimStage(i);
        Assert.Equal(before + CoinsIn(track.Select(static stage => stage.Rewards)), Coins);
    }

    [Fact]
    public void A_full_track_is_complete_before_its_time_is_up()
    {
        Win(24);
        Assert.Equal(ProgressOfferStatus.OnSale, Offer.Status);
        Win(1);
        Assert.Equal(ProgressOfferStatus.OnSaleComplete, Offer.Status);
        Deliver("a");
        Assert.Equal(ProgressOfferStatus.Complete, Offer.Status);
    }

    [Fact]
    public void Approved_after_its_end_it_activates_the_running_one_with_all_levels_won_in_both()
    {
        int before = Coins;
        Win(1);
        var delivery = new PurchaseDelivery
        {
            ProductId = "progress",
            GrantId = "a",
            OfferInstanceId = Offer.EventId,
            Goods = new PurchaseGoods { Companions = [], Note = Config.Get(ProgressOfferService.StateKey, "") },
        };
        Win(5);
        Assert.False(JoinNextWindow());
        Win(4);
        Offer.OnPurchaseGranted(delivery);
        Assert.Equal((before + 400, true, 10), (Coins, Offer.Purchased, Offer.Progress));
        Offer.ClaimStage(2);
        Assert.Equal(before + 800, Coins);
    }

    [Fact]
    public void Each_payment_is_reported_once_as_bought_however_many_offers_its_track_takes()
    {
        Win(3);
        string sold = Config.Get(ProgressOfferService.StateKey, "")!;
        Pass(TimeSpan.FromHours(70));
        Deliver("late in its offer");
        Deliver("approved after it");
        Offer.OnPurchaseGranted(new PurchaseDelivery
        {
            GrantId = "approved when all was reached",
            Goods = new PurchaseGoods { Note = sold.Replace("\"Progress\":3", "\"Progress\":36") },
        });
        Offer.ClaimStage(0);
        var reports = SentEvents.Take().ToList();
        for (int i = 0; i < 4; i++)
        {
            JoinNextWindow();
            reports.AddRange(SentEvents.Take());
        }

        Assert.Equal(
            ["late in its offer", "approved when all was reached", "approved after it"],
            reports.Where(static sent => sent.StartsWith("offer_purchased"))
                .Select(static sent => sent.Split("\"grant_id\":\"")[1].Split('"')[0]));
    }

    [Theory]
    [InlineData(true, 400)]
    [InlineData(false, 0)]
    public void Switched_off_it_pays_a_buyer_what_was_reached(bool buys, int coins)
    {
        int before = Coins;
        Win(6);
        if (buys) Deliver("a");
        Config.Set("progress_offer_enabled", false);
        for (int i = 0; i < 2; i++) Offer.Tick();
        Assert.Equal((before + coins, buys), (Coins, Offer.HasPendingReveal));
        Offer.ConsumeReveal();
        Assert.False(Offer.HasPendingReveal);
    }

    [Fact]
    public void An_end_with_stages_owed_is_reported_and_settled_once_over_restarts()
    {
        Win(6);
        Deliver("a");
        QuitAndStart(TimeSpan.FromDays(3));
        string[] atTheEnd = OfferEvents();
        KillAndStart();
        Offer.ClaimPendingEndRewards();

        Assert.Equal(
            ["offer_expired", "offer_settled", "offer_step_claimed", "offer_step_claimed"],
            atTheEnd.Concat(OfferEvents()).Select(static sent => sent.Split(' ')[0]));
        Assert.Contains("\"pending_reward_count\":2", atTheEnd[1]);

        static string[] OfferEvents() => [.. SentEvents.Take().Where(static sent => sent.StartsWith("offer_"))];
    }

    /// <summary>Else it is offered to them again, as if they had never bought it.</summary>
    [Fact]
    public void A_buyer_is_told_of_the_end_before_the_next_offer_begins()
    {
        Win(3);
        Deliver("a");
        Offer.ClaimStage(0);
        QuitAndStart(TimeSpan.FromMilliseconds(Offer.NextWindowStartMs - TimeUtility.UnixMilliseconds + 1000));
        Play();
        Assert.Equal((true, false), (Offer.HasUnseenEnd, Offer.HasActiveEvent));
        Offer.NotifyScreenOpened(OpenCause.Manual);
        Offer.NotifyScreenClosed(animationFinished: true);
        Assert.Equal((false, true), (Offer.HasUnseenEnd, Offer.HasActiveEvent));
    }

    [Fact]
    public void A_purchase_that_finds_no_offer_activates_the_next_and_only_that()
    {
        QuitAndStart(TimeSpan.FromDays(4));
        Deliver("a");
        Deliver("a");
        Assert.True(JoinNextWindow());
        Win(10);
        for (int i = 0; i < 3; i++) Offer.ClaimStage(i);
        Assert.False(JoinNextWindow());
    }

    [Fact]
    public void A_window_whose_track_was_finished_isnt_joined_again()
    {
        QuitAndStart(TimeSpan.FromDays(4));
        JoinNextWindow();
        int before = Coins;
        Deliver("a");
        Win(36);
        for (int i = 0; i < 7; i++) Offer.ClaimStage(i);
        Offer.Tick();
        int track = CoinsIn(ProgressOfferConfig.Settings.Stages.Select(static stage => stage.Rewards));
        Assert.Equal((before + track, false), (Coins, Offer.HasActiveEvent));
    }

    [Theory]
    [InlineData("""{"progress_offer_unlock_level":0}""", 0)]
    [InlineData("""{"progress_offer_stages":[]}""", 1)]
    [InlineData("""{"progress_offer_start_day":7}""", 1)]
    [InlineData("""{"progress_offer_payer_stages":[{"w":1}]}""", 1)]
    [InlineData("""{"progress_offer_stages":[{"w":5},{"w":2},{"w":9}]}""", 1)]
    public void A_document_is_checked(string json, int problems) =>
        Assert.Equal(
            problems, ProgressOfferSettings.Resolve(ProgressOfferBundle.Document.Parse(json), null).RejectionProblems.Count);

    static void Play()
    {
        PassFirstLevelOfLaunch();
        Offer.Tick();
    }

    static void Win(int levels)
    {
        for (int i = 0; i < levels; i++) Offer.OnLevelWon(21);
    }

    static void Deliver(string grantId) =>
        Offer.OnPurchaseGranted(new PurchaseDelivery { ProductId = "progress", GrantId = grantId });

    /// <returns>Whether its offer is bought.</returns>
    bool JoinNextWindow()
    {
        QuitAndStart(TimeSpan.FromMilliseconds(Offer.NextWindowStartMs - TimeUtility.UnixMilliseconds + 1000));
        Play();
        if (Offer.HasUnseenEnd) Offer.NotifyScreenClosed(animationFinished: true);
        Assert.True(Offer.HasActiveEvent);
        return Offer.Purchased;
    }
}
