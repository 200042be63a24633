using System.Text.Json.Nodes;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.StepOffer;
using Core.LiveOps.WatchAndWinOffer;
using Core.Shop;
using Core.Shop.Data;
using Desktop.Store;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Engine.Device;

namespace Game.Tests.Shop;

public sealed class PurchaseTests : GameTest
{
    readonly List<bool> m_answers = [];

    static IAPService Purchases => IAPService.Instance;

    static long Coins => EconomyService.Instance.GetBalance(GameResourceType.Coin);

    [Theory]
    [InlineData(StoreBehaviour.Accept, new[] { true }, 2000, 2000)]
    [InlineData(StoreBehaviour.Twice, new[] { true }, 2000, 2000)]
    [InlineData(StoreBehaviour.Refuse, new[] { false }, 1000, 1000)]
    [InlineData(StoreBehaviour.Broken, new[] { false }, 1000, 1000)]
    [InlineData(StoreBehaviour.Defer, new[] { false }, 1000, 1000)]
    [InlineData(StoreBehaviour.Late, new bool[0], 1000, 2000)]
    [InlineData(StoreBehaviour.Never, new bool[0], 1000, 2000)]
    public void What_is_paid_arrives_once_however_the_store_answers(
        StoreBehaviour store, bool[] answers, int coins, int coinsAfterRestart)
    {
        Buy("coins1", store);
        Assert.Equal(answers, m_answers);
        Assert.Equal(coins, Coins);
        KillAndStart();
        KillAndStart();
        Assert.Equal((coinsAfterRestart, coinsAfterRestart > 1000), (Coins, Purchases.History.HasPurchased("coins1")));
        Assert.All(Store.Receipts.All, static receipt => Assert.True(receipt.IsFinished));
        TakeProblems();
    }

    [Theory]
    [InlineData("bundle1")]
    [InlineData("removeads")]
    [InlineData("welcome")]
    [InlineData("plusone1")]
    [InlineData("choice1")]
    [InlineData("step")]
    [InlineData("progress")]
    [InlineData("spin1")]
    [InlineData("level end")]
    public void A_purchase_arrives_once_whenever_the_game_is_killed(string product)
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 95;
        MainSequenceService.Instance.ExitInitialPhase();
        ProgressOfferService.Instance.Tick();
        if (product == "step") product = StepOfferConfig.Settings.Steps[2].ProductId!;
        if (product == "level end") product = Egos.Builtin.Offers[0].Sku;
        ArrivesOnceWheneverKilled(() => Buy(product), static () =>
            $"{Possessions()}, {Store.Receipts.All.Count(static receipt => receipt.IsFinished)} finished receipts, "
            + $"{Purchases.History.PurchaseCount} in the history, ads {(AppLovinMaxService.Instance.AdsRemovedByPurchase ? "gone" : "shown")}, "
            + $"savings {(ProgressOfferService.Instance.Purchased ? "bought" : "for sale")}, "
            + $"{PushTheTempoService.Instance.SpinCount + PushTheTempoService.Instance.PendingPaidSpins} spins");
    }

    [Theory]
    [InlineData("coins1")]
    [InlineData("removeads")]
    public void What_is_paid_is_reported_with_its_price(string product)
    {
        SentEvents.Take();
        Buy(product);
        string report = Assert.Single(
            SentEvents.Take(), static sent => sent.StartsWith("iap_purchase ", StringComparison.Ordinal));
        var paid = JsonNode.Parse(report["iap_purchase ".Length..])!;
        Assert.Equal((double)paid["localized_price"]!, (double)paid["usd_price"]!, 2);
    }

    /// <summary>The card that sells the removal of ads promises it.</summary>
    [Fact]
    public void Buyers_keep_the_videos_for_rewards()
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 95;
        Config.Set("RA_SessionCount", 2);
        Buy("removeads");
        QuitAndStart(TimeSpan.FromDays(1));
        MainSequenceService.Instance.ExitInitialPhase();
        var (cinema, cards) = (WatchAndWinOfferService.Instance, DailyRewardEventService.Instance);
        cinema.Tick();
        cards.Tick();
        Assert.True(cards.SelectCard(0));
        Assert.Equal((true, true), (cinema.CanWatchAd, cards.OffersSecondRound));
    }

    [Fact]
    public void What_waits_for_its_buyer_arrives_once_whenever_the_game_is_killed()
    {
        PlayAs("buyer");
        Buy("coins1", StoreBehaviour.Never);
        ClaimPaysOnceWheneverKilled(static () =>
        {
            PlayAs("other");
            Store.Behaviour = StoreBehaviour.Accept;
            Store.RestoreTransactions(static _ => { });
            AwaitDelivery();
            PlayAs("buyer");
            Purchases.ReconcileWithBackend();
            AwaitDelivery();
            Assert.Empty(Purchases.ProductsOfAbsentBuyers);
        });
        Assert.Equal(2000, Coins);
    }

    [Fact]
    public void A_payment_that_this_device_has_forgotten_reaches_the_buyer_whom_the_store_names()
    {
        PlayAs("buyer");
        Buy("coins1", StoreBehaviour.Defer);
        var declined = Store.Receipts.Waiting[0];
        Store.DeclineDeferred();
        RunFrames(2);
        PlayAs("other");
        Store.Receipts.Pay(declined);
        KillAndStart();
        Assert.Equal((1000, true), (Coins, Store.Receipts.All[0].IsFinished));
        PlayAs("buyer");
        KillAndStart();
        Assert.Equal(2000, Coins);
        Assert.Empty(Purchases.ProductsOfAbsentBuyers);
        TakeProblems();
    }

    [Fact]
    public void A_purchase_whose_goods_cant_be_handed_over_is_tried_again_and_pays_once()
    {
        Purchases.RegisterProduct("coins1", consumable: true, static delivery =>
        {
            ShopProductRegistrar.TryGrantCatalogueRow(delivery);
            throw new InvalidOperationException("The offer is broken.");
        }, null, 1, null);
        Buy("coins1");
        Assert.Equal([false], m_answers);
        Assert.False(Purchases.History.HasPurchased("coins1"));

        KillAndStart();
        Assert.Equal((2000, true), (Coins, Purchases.History.HasPurchased("coins1")));
        Assert.True(Assert.Single(Store.Receipts.All).IsFinished);
        TakeProblems();
    }

    [Fact]
    public void What_was_paid_arrives_also_when_somebody_fails_to_greet_the_store()
    {
        Preferences.SetInt(IAPService.DebugInitFailureKey, IAPService.DebugInitFailureFail);
        Preferences.Save();
        Store.Receipts.Pay(new("coins1"));
        KillAndStart();
        Preferences.SetInt(IAPService.DebugInitFailureKey, IAPService.DebugInitFailureOff);
        Purchases.Initialized += static () => throw new InvalidOperationException("broken screen");
        for (int second = 0; second < 7; second++) Pass(TimeSpan.FromSeconds(1));
        AwaitDelivery();
        Assert.Equal(2000, Coins);
        Assert.Contains("broken screen", TakeProblems());
    }

    [Fact]
    public void A_silent_store_holds_up_other_purchases_only_for_a_while_and_nothing_paid_is_lost()
    {
        Buy("coins1", StoreBehaviour.Never);
        MoveClock(TimeSpan.FromSeconds(IAPService.StoreTimeoutSeconds));
        RunFrames(2);
        Assert.Equal([false], m_answers);
        Buy("coins2", StoreBehaviour.Accept);
        Assert.Equal([false, true], m_answers);
        KillAndStart();
        Assert.Equal(1000 + 1000 + 2750, Coins);
        TakeProblems();
    }

    /// <summary>Nobody who has paid is told that the purchase wasn't completed.</summary>
    [Theory]
    [InlineData("coins1", StoreBehaviour.Never, IAPService.DuplicateTransactionReason)]
    [InlineData("coins1", StoreBehaviour.Defer, IAPService.DeferredReason)]
    [InlineData("removeads", StoreBehaviour.Never, IAPService.DuplicateTransactionReason)]
    [InlineData("removeads", StoreBehaviour.Defer, IAPService.DeferredReason)]
    public void A_second_tap_while_the_store_holds_the_first_payment_is_told_what_is_true(
        string product, StoreBehaviour store, string reason)
    {
        var reasons = new List<string?>();
        Buy(product, store);
        MoveClock(TimeSpan.FromSeconds(IAPService.StoreTimeoutSeconds));
        RunFrames(2);
        Purchases.PurchaseFailed += _ => reasons.Add(Purchases.DeferralReason);
        Purchases.Buy(product, new PurchaseContext { PurchaseGuid = "second" }, _ => reasons.Add(Purchases.DeferralReason));
        ((IStoreListener)Purchases).OnPurchaseFailed(
            new StoreProduct(product, ProductType.Consumable) { PurchaseId = "second" }, IAPService.DuplicateTransactionReason);
        Assert.Equal([reason, reason], reasons);
        TakeProblems();
    }

    /// <summary>The store refuses only the id whose payment waits.</summary>
    [Fact]
    public void The_removal_of_ads_gets_no_other_id_while_its_payment_waits()
    {
        Buy("removeads", StoreBehaviour.Defer);
        Config.Set("iap_product_removeads", "removeads_01");
        Assert.Equal("removeads", IAPService.RemoveAdsProductId);
        Store.DeclineDeferred();
        RunFrames(2);
        Assert.Equal("removeads_01", IAPService.RemoveAdsProductId);
        TakeProblems();
    }

    [Fact]
    public void A_deferred_payment_finds_its_offer_when_it_is_approved()
    {
        Buy("coins1", StoreBehaviour.Defer, new PurchaseContext { OfferType = "step_offer", PurchaseGuid = "g" });
        Store.ApproveDeferred();
        AwaitDelivery();

        string report = Assert.Single(SentEvents.Take(), static text => text.StartsWith("iap_purchase"));
        Assert.All(["\"offer_type\":\"step_offer\"", "\"purchase_guid\":\"g\"", "\"recovered_after\":\"Deferred\""],
            part => Assert.Contains(part, report));
        Assert.Equal(2000, Coins);
        Assert.Contains("reason=Deferred", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_purchase_that_a_restore_drops_is_answered_and_leaves_the_next_one_alone()
    {
        Purchases.Buy("coins2", m_answers.Add);
        Assert.False(Purchases.Buy("coins3", null));
        Purchases.RestorePurchases(null);
        Buy("coins1");

        Assert.Equal([false, true], m_answers);
        Assert.Equal(2000, Coins);
        Assert.Equal(2, TakeProblems().Length);
    }

    [Fact]
    public void A_paid_purchase_that_blocks_its_product_is_delivered_before_it_is_consumed()
    {
        Store.Receipts.Pay(new("coins1", PurchaseId: "older"));
        Store.ConfirmPendingPurchase(Store.Find("coins1")!);
        Buy("coins1");
        Buy("coins1");
        Pass(TimeSpan.FromSeconds(2));
        AwaitDelivery();

        Assert.Equal([false, true], m_answers);
        Assert.Equal((3000, false), (Coins, Purchases.IsOwned("coins1")));
        TakeProblems();
    }

    [Fact]
    public void A_delivery_waits_for_the_end_of_an_account_switch()
    {
        BackendService.Instance.SwitchInProgress = true;
        Buy("coins1");
        Assert.Equal(1000, Coins);
        BackendService.Instance.SwitchInProgress = false;
        AwaitDelivery();

        Assert.Equal((2000, true, true), (Coins, m_answers.Single(), Store.Receipts.All.Single().IsFinished));
    }

    [Fact]
    public void What_is_paid_while_the_game_demands_an_update_waits_for_a_save_that_takes_it()
    {
        PlayerSaveService.Instance.LockForForcedUpdate("test");
        Buy("coins1");
        Assert.Equal((1000, false), (Coins, Store.Receipts.All.Single().IsFinished));
        KillAndStart();
        Assert.Equal((2000, true), (Coins, Store.Receipts.All.Single().IsFinished));
        TakeProblems();
    }

    [Fact]
    public void The_removal_of_ads_comes_back_on_a_new_install()
    {
        Store.Receipts.Pay(new(IAPService.RemoveAdsSkuFamily[1]));
        Store.Receipts.Finish(Store.Receipts.All[0].TransactionId);
        Assert.False(AppLovinMaxService.Instance.AdsRemovedByPurchase);
        KillAndStart();
        Assert.True(AppLovinMaxService.Instance.AdsRemovedByPurchase);
    }

    [Theory]
    [InlineData(IAPService.DebugInitFailureFail, new[] { 5, 15, 35, 75, 135, 195, 255, 315 })]
    [InlineData(IAPService.DebugInitFailureSilent, new[] { 50, 105, 170, 255, 360, 465, 570, 675 })]
    public void A_store_that_stays_away_is_tried_again_with_growing_waits_and_then_on_demand(int failure, int[] seconds)
    {
        Preferences.SetInt(IAPService.DebugInitFailureKey, failure);
        Preferences.Save();
        KillAndStart();
        List<int> attempts = [];
        for (int second = 1; second <= 800; second++)
        {
            MoveClock(TimeSpan.FromSeconds(1));
            RunFrames(2);
            if (Purchases.DebugInitState.Contains($"attempts {attempts.Count + 2} ")) attempts.Add(second);
        }

        Assert.Equal(seconds, attempts);
        Preferences.Delete(IAPService.DebugInitFailureKey);
        Assert.False(Purchases.Buy("coins1", null));
        RunFrames(1);
        Assert.True(Purchases.IsInitialized);
        TakeProblems();
    }

    [Fact]
    public void An_offer_that_fails_costs_the_player_nothing()
    {
        var row = new ShopManifestEntry { ProductId = "p", IsWelcomeOffer = true };
        ShopProductRegistrar.Join(
            ShopOfferKind.Welcome, static _ => ShopProductRegistrar.GoodsOf([new() { Amount = 50 }], [new() { Amount = 20 }]),
            static _ => throw new InvalidOperationException("The offer is broken."));
        ShopProductRegistrar.Grant(row, null);
        Assert.Equal(1070, Coins);
        TakeProblems();
    }

    [Theory]
    [InlineData("$2.99", 9.99, "$9.99")]
    [InlineData("1 234,56 zł", 1358.99, "1358,99 zł")]
    [InlineData("¥1,200", 3600.5, "¥3601")]
    [InlineData("12,3 kr", 15.5, "16 kr")]
    [InlineData("free", 1, null)]
    [InlineData(null, 1, null)]
    public void A_struck_price_keeps_the_form_of_the_stores(string? price, decimal amount, string? expected) =>
        Assert.Equal(expected, PriceText.ReplaceAmount(price, amount));

    [Theory]
    [InlineData(new[] { 1, 1, 1 }, new[] { 34, 33, 33 })]
    [InlineData(new[] { 1, 0, 2 }, new[] { 33, 67 })]
    [InlineData(new[] { int.MaxValue, int.MaxValue }, new[] { 50, 50 })]
    [InlineData(new[] { -1 }, new int[0])]
    public void The_odds_of_the_free_video_add_up(int[] weights, int[] percents)
    {
        var config = new ShopAdOfferConfigDto
        {
            Rewards =
            [.. weights.Select(weight => new ShopAdOfferRewardDto { Id = "coin", Amount = 1, Weight = weight })]
        };
        Assert.Equal(percents, ShopAdOffer.Pool(config).Select(static row => row.ChancePct));
    }

    void Buy(string productId, StoreBehaviour store = StoreBehaviour.Accept, PurchaseContext? context = null)
    {
        Store.Behaviour = store;
        Assert.True(Purchases.Buy(productId, context, m_answers.Add));
        WaitForStore();
    }
}
