using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.ChoiceOffers;
using Core.LiveOps.DorvoChoiceOffer;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

public sealed class DorvoChoiceOfferTests : GameTest
{
    const string DocumentKey = "dorvo_choice_offer_config";

    public DorvoChoiceOfferTests()
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 60;
        MainSequenceService.Instance.ExitInitialPhase();
    }

    static DorvoChoiceOfferService Offer => DorvoChoiceOfferService.Instance;

    static long BigBalls => EconomyService.Instance.GetBalance(GameResourceType.BigBall);

    [Fact]
    public void What_we_ship_gives_no_warning() => Offer.Validate();

    [Fact]
    public void A_trigger_needs_a_started_level_and_outlasts_a_restart()
    {
        Offer.OnBoosterUsed();
        Assert.False(Offer.HasPendingTrigger);
        Offer.OnLevelStarted(60);
        Offer.OnLevelEnded(); // without a booster
        Assert.False(Offer.HasPendingTrigger);
        Offer.OnBoosterUsed();
        KillAndStart();
        Assert.False(Offer.TryStartFromTrigger());
        MainSequenceService.Instance.ExitInitialPhase();
        Assert.True(Offer.TryStartFromTrigger());
    }

    [Theory]
    [InlineData(false, 419, false)]    // from the end of its hour, however late that is noticed
    [InlineData(false, 420, true)]
    [InlineData(true, 359, false)]     // from the purchase
    [InlineData(true, 360, true)]
    [InlineData(true, -600, false)]
    public void No_offer_starts_during_the_cooldown(bool buys, int minutesLater, bool starts)
    {
        Assert.True(UseBooster());
        if (buys) Offer.DebugSimulatePurchase("choice1");
        Offer.ConsumeReveal();
        MoveClock(TimeSpan.FromMinutes(minutesLater));
        Assert.Equal(starts, UseBooster());
        Assert.False(Offer.HasPendingTrigger);
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(2, false)]    // over, but still on record
    [InlineData(2, true)]     // cleared
    public void A_purchase_is_paid_once_whenever_it_comes(int hours, bool ticks)
    {
        UseBooster();
        MoveClock(TimeSpan.FromHours(hours));
        if (ticks) Offer.Tick();
        long before = BigBalls;
        Deliver("choiceall", "receipt");
        Deliver("choiceall", "receipt");
        Assert.Equal(!ticks, Offer.HasPendingReveal);
        Offer.ConsumeReveal();
        QuitAndStart(TimeSpan.FromHours(7));
        MainSequenceService.Instance.ExitInitialPhase();
        UseBooster();
        Deliver("choiceall", "receipt");

        Assert.Equal(before + 6, BigBalls);
        Assert.True(Offer.HasActiveEvent);
    }

    [Theory]
    [InlineData("choice1", 4)]    // a deferred payment, approved after the player has bought again
    [InlineData("choice3", 5)]
    public void A_second_payment_is_paid_as_well(string product, int paid)
    {
        UseBooster();
        long before = BigBalls;
        Deliver("choice1", "first");
        Deliver(product, "second");
        Assert.Equal((before + paid, "choice1"), (BigBalls, Offer.PurchasedProductId));
        TakeProblems();
    }

    [Fact]
    public void A_purchase_that_nothing_sells_any_more_waits_until_something_does()
    {
        const string Moved = """{"dorvo_choice_offer_package_2": {"p": "choice9", "r": [{"t": 0, "a": 7}]}}""";
        Config.Set(DocumentKey, Moved);
        long before = BigBalls;
        IAPService.Instance.Buy("choice2", null);
        WaitForStore();
        Assert.Equal((before, false), (BigBalls, Store.Receipts.All[0].IsFinished));

        Config.Set(DocumentKey, "");
        QuitAndStart();
        Assert.Equal((before + 1, true), (BigBalls, Store.Receipts.All[0].IsFinished));
        TakeProblems();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_offer_outlasts_its_end_only_while_the_store_is_at_work(bool asksStore)
    {
        UseBooster();
        Offer.BeginPurchaseHold("choice2");
        if (asksStore) IAPService.Instance.Buy("choice2", null);
        MoveClock(TimeSpan.FromMinutes(61));
        Offer.Tick();
        WaitForStore();
        Assert.Equal((asksStore, asksStore), (Offer.HasEvent, Offer.Purchased));
    }

    [Fact]
    public void A_record_without_its_goods_pays_those_of_the_settings()
    {
        Config.Set(Offer.Kind.StateKey, $$"""{"EventId": "dco_1", "EndMs": {{long.MaxValue / 2}}, "Packages": null}""",
            ConfigFlags.Synced);
        QuitAndStart();
        long before = BigBalls;
        Deliver("choiceall", "receipt");
        Assert.Equal((before + 6, true), (BigBalls, Offer.HasPendingReveal));
    }

    [Fact]
    public void An_expiry_is_reported_once()
    {
        UseBooster();
        MoveClock(TimeSpan.FromHours(1));
        Offer.Tick();
        var sent = SentEvents.Take();
        KillAndStart();
        Assert.Equal(["offer_trigger_received", "offer_started", "offer_expired", "offer_settled"],
            sent.Concat(SentEvents.Take()).Where(static line => line.Contains("dorvo_choice_offer"))
                .Select(static line => line.Split(' ')[0]));
    }

    [Fact]
    public void A_document_changes_what_it_names_and_only_for_the_next_offer()
    {
        UseBooster();
        Config.Set(DocumentKey, """
            {"dorvo_choice_offer_duration_minutes": -5, "dorvo_choice_offer_buy_all_product": " ",
             "dorvo_choice_offer_package_2": {"p": "choice2", "r": [{"t": 99, "a": 5}, null, {"t": 2, "a": 0}, {"t": 0, "a": 7}]}}
            """);
        Assert.Equal(2, Offer.RewardsFor("choice2").Count);
        Offer.DebugResetEvent();
        Assert.Equal((60, 1), (Offer.UnlockLevel, DorvoChoiceOfferConfig.DurationMinutes));
        Assert.Equal(
            "1: choice1 → 2× BigBall\n2: choice2 → 7× Coin\n3: choice3 → 1× Barrage, 3× BigBall, 2× InfiniteMoves\nall: choiceall",
            Offer.DebugPackages);
    }

    [Fact]
    public void Mistakes_in_a_document_are_named_and_keep_the_offer_from_starting()
    {
        Config.Set(DocumentKey, """{"dorvo_choice_offer_package_2": {"p": "choice3", "r": null}}""");
        Assert.False(UseBooster());
        Offer.Validate();
        Assert.Collection(TakeProblems(),
            static problem => Assert.Contains("package [2]: no valid reward", problem),
            static problem => Assert.Contains("'choice3' is sold by more than one column", problem),
            static problem => Assert.Contains("'choice2' is flagged", problem));
    }

    [Theory]
    [InlineData(1.99, 3.99, 5.99, 7.99, 33)]
    [InlineData(0.99, 0.99, 2.99, 4.99, 0)]
    [InlineData(0.99, 0, 5.99, 3.99, 0)]       // a price is unknown
    [InlineData(1.10, 1.10, 1.10, 3.50, 0)]    // looks like 6 against 4, but saves nothing
    public void The_badge_never_promises_more_than_is_saved(
        decimal first, decimal second, decimal third, decimal all, int percent) =>
        Assert.Equal(percent,
            DorvoChoiceOfferPriceFormatter.PerceivedDiscountPercent(new ChoiceOfferPrices([first, second, third], all)));

    static bool UseBooster()
    {
        Offer.OnLevelStarted(60);
        Offer.OnBoosterUsed();
        return Offer.TryStartFromTrigger();
    }

    static void Deliver(string product, string grantId) =>
        ShopProductRegistrar.TryGrantCatalogueRow(new PurchaseDelivery { ProductId = product, GrantId = grantId });
}
