using System.Text.Json;
using Core.Economy;
using Core.Lives;
using Core.Shop;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using Desktop.Store;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.WorkScheduling;
using Game.Tests.UI;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Game.Tests.Shop;

public sealed class StorefrontTests : HubTest
{
    public const string Deal = """
        {"offer_id": "deal", "tags": ["special"], "max_purchases": 2, "expires_after_seconds": 3600, "steps": [
          {"sku": "bundle1_a", "price_usd_cents": 199, "rewards": [{"id": "coin", "amount": 100}]},
          {"sku": "bundle2_a", "price_usd_cents": 299, "rewards": [{"id": "coin", "amount": 20}, {"id": "life", "amount": 1}]}]}
        """;

    static BackendShop Storefront => BackendService.Instance.Shop!;

    static long Coins => EconomyService.Instance.GetBalance(GameResourceType.Coin);

    public static GetShopResponseDto Parse(string offers, string version = "1") =>
        JsonSerializer.Deserialize<GetShopResponseDto>($$"""{"shop_version": "{{version}}", "offers": [{{offers}}]}""")!;

    [Theory]
    [InlineData("""{"node": "or"}""", true)]
    [InlineData("""{"node": "and", "children": [{"node": "or"}, {"node": "xor"}]}""", false)]
    [InlineData("""{"node": "requirement", "requirement": {"item": "CurrentLevel", "op": "Lte", "value": 12}}""", true)]
    [InlineData("""{"node": "requirement", "requirement": {"item": "SessionCount", "op": "Gt", "value": 1}}""", false)]
    [InlineData("""{"node": "requirement", "requirement": {"item": "Luck", "op": "Gte", "value": 0}}""", false)]
    public void An_offer_is_shown_while_its_condition_holds(string condition, bool isShown)
    {
        Receive($$"""{"offer_id": "a", "condition": {{condition}}}""");
        Assert.Equal(isShown, Storefront.Visible.Count == 1);
    }

    [Fact]
    public void An_offer_advances_sells_out_and_survives_restarts_without_the_server()
    {
        Receive(Deal);
        Buy();
        KillAndStart();
        Buy();
        Assert.Equal(1120, Coins);
        Assert.Empty(Storefront.Visible);
    }

    [Fact]
    public void A_purchase_arrives_once_whenever_the_game_is_killed()
    {
        Receive(Deal);
        Buy();
        ArrivesOnceWheneverKilled(Buy, static () =>
            $"{Possessions()}, {Store.Receipts.All.Count(static receipt => receipt.IsFinished)} finished receipts, "
            + $"{IAPService.Instance.History.PurchaseCount} in the history, {Storefront.Offers[0].Purchases} counted by the offer");
    }

    [Fact]
    public void A_delivery_without_a_reveal_leaves_that_of_the_purchase_before()
    {
        Receive(Deal);
        Buy();
        IAPService.Instance.Buy("welcome", null);
        WaitForStore();
        Hub.PurchaseCompletedUI.Get<PurchaseCompletedPopup>()!.OnActionButtonClicked();
        Assert.True(Hub.ShopResults.IsShown);
        TakeProblems();
    }

    [Fact]
    public void Payments_that_arrive_one_after_the_other_are_revealed_together()
    {
        Store.Behaviour = StoreBehaviour.Defer;
        foreach (string product in (string[])["coins1", "coins2"])
        {
            IAPService.Instance.Buy(product, null);
            WaitForStore();
        }

        ApproveAndContinue();
        RunSeconds(2);
        Assert.Contains(NumberFormat.Grouped(3750), Hub.ShopResults.Existing!.GetAllBelow<Text>().Select(static text => text.Value));
        TakeProblems();
    }

    [Fact]
    public void The_removal_of_ads_is_revealed_though_another_payment_arrives_with_it()
    {
        Store.Behaviour = StoreBehaviour.Defer;
        foreach (var (product, reward) in ((string, string)[])[("coins1", "no_ads"), ("coins2", "coin")])
        {
            IAPService.Instance.Buy(product, new() { Goods = new() { Shown = [new(reward, 1)] } }, null);
            WaitForStore();
        }

        ApproveAndContinue();
        RunSeconds(2);
        Assert.Contains(Hub.ShopResults.Existing!.GetAllBelow<Text>(), static text => text.Value.Contains('∞'));
        TakeProblems();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // a level can't reveal it, so its counters show it at once
    public void What_a_failure_hides_is_revealed_after_it(bool isMenuShown)
    {
        Hub.ShowMainMenu(isMenuShown);
        Store.Behaviour = StoreBehaviour.Defer;
        IAPService.Instance.Buy("coins1", null);
        WaitForStore();
        Store.Behaviour = StoreBehaviour.Refuse;
        IAPService.Instance.Buy("coins2", null);
        Store.ApproveDeferred();
        AwaitDelivery();
        Assert.True(Hub.PurchaseCompletedUI.IsShown);
        WaitForStore();
        RunSeconds(0.3);
        Assert.Equal((false, true), (Hub.PurchaseCompletedUI.IsShown, Hub.PurchaseFailedUI.IsShown));
        Hub.PurchaseFailedUI.Close();
        RunSeconds(2);
        Assert.Equal((isMenuShown, 0), (Hub.ShopResults.IsShown, CoinView.LeftOut));
        TakeProblems();
    }

    /// <summary>The storefront has dropped the offer, and the removal of ads has another id by now.</summary>
    [Theory]
    [InlineData("bundle1_a")]
    [InlineData("removeads")]
    public void What_is_approved_after_weeks_is_revealed_though_nothing_sells_it_any_more(string product)
    {
        Receive(Deal);
        Store.Behaviour = StoreBehaviour.Defer;
        if (product == "bundle1_a") Buy();
        else IAPService.Instance.Buy(product, null);
        WaitForStore();
        Receive("", "2");
        Config.Set("iap_product_removeads", "removeads_01");
        QuitAndStart(TimeSpan.FromDays(31));
        OpenMenu();
        ApproveAndContinue();
        Assert.True(Hub.ShopResults.IsShown || Hub.NoAdsResults.IsShown);
        TakeProblems();
    }

    [Fact]
    public void A_purchase_that_the_store_reports_again_is_revealed_once()
    {
        IAPService.Instance.Buy("coins1", null);
        WaitForStore();
        Hub.CloseAllPopups();
        RunSeconds(1);
        var paid = Store.Receipts.All[0];
        var report = new StoreProduct(paid.ProductId, ProductType.Consumable)
        {
            PurchaseId = paid.PurchaseId,
            TransactionId = paid.TransactionId,
        };
        Assert.Equal(PurchaseProcessingResult.Complete, ((IStoreListener)IAPService.Instance).ProcessPurchase(report));
        RunSeconds(1);
        Assert.False(Hub.PurchaseCompletedUI.IsShown);
        TakeProblems();
    }

    [Theory]
    [InlineData("bundle1")]
    [InlineData("removeads")]
    public void What_arrives_at_the_next_start_waits_for_the_menu_to_show_it(string product)
    {
        Store.Behaviour = StoreBehaviour.Never;
        IAPService.Instance.Buy(product, null);
        WaitForStore();
        KillAndStart();
        Assert.False(PaidUnseen.IsEmpty || LifeService.Instance.HasUnlimited);
    }

    [Theory]
    [InlineData("coin", true)]
    [InlineData("no_ads", false)]    // owned
    [InlineData("gem", false)]
    public void Only_what_the_player_can_get_is_sold(string reward, bool isSold)
    {
        Config.Set("segmented_shop_enabled", true);
        AppLovinMaxService.Instance.SetAdsRemoved();
        Receive($$"""{"offer_id": "a", "tags": ["bundle"], "steps": [{"sku": "s", "rewards": [{"id": "{{reward}}", "amount": 1}]}]}""");
        Hub.ShowShopUI(true);
        Assert.Equal((isSold, !isSold), (IsInShop("a"), IsInShop("coins1")));
        Assert.Equal(isSold ? 0 : 1, TakeProblems().Count(static problem => problem.Contains("has no card")));

        static bool IsInShop(string card) => Hub.ShopUI.Existing!.FindBelow(card) != null;
    }

    [Fact]
    public void An_older_payment_that_arrives_during_a_purchase_gets_a_record_of_its_own()
    {
        Receive(Deal);
        Store.Receipts.Pay(new("bundle1_a", PurchaseId: "older"));
        Store.ConfirmPendingPurchase(Store.Find("bundle1_a")!);
        Buy();
        Buy();
        Pass(TimeSpan.FromSeconds(2));
        AwaitDelivery();

        var job = (IAPRecordCreationJob)PersistentJobService.Instance.GetJob(IAPRecordCreationJob.Key)!;
        Assert.Equal(1200, Coins);
        Assert.Equal((2, 2), (job.Records!.Count, job.Records.DistinctBy(static record => record.ClientPurchaseId).Count()));
        TakeProblems();
    }

    [Fact]
    public void Two_payments_for_one_product_each_bring_what_their_card_showed()
    {
        Receive(Deal);
        Store.Behaviour = StoreBehaviour.Defer;
        Buy();
        Receive(Deal.Replace("\"amount\": 100", "\"amount\": 300"), "2");
        Store.Behaviour = StoreBehaviour.Accept;
        Buy();
        Assert.Equal(1300, Coins);
        Store.ApproveDeferred();
        AwaitDelivery();
        Assert.Equal(1400, Coins);
        TakeProblems();
    }

    [Fact]
    public void What_is_shown_is_kept_for_a_start_without_the_server_whoever_throws()
    {
        Storefront.Changed += static () => throw new InvalidOperationException();
        Storefront.Apply(Parse("""{"offer_id": "odd"}"""));
        Assert.Single(TakeProblems());

        KillAndStart();
        Assert.Equal("odd", Assert.Single(Storefront.Visible).OfferId);
    }

    [Fact]
    public void A_granter_that_throws_leaves_the_purchase_for_the_next_start()
    {
        Receive(Deal);
        IAPService.Instance.DynamicRewardGranter = static _ => throw new InvalidOperationException();
        Buy();
        Assert.Equal((1000, false, false), (Coins, IAPService.Instance.IsPurchaseInFlight, Hub.PurchaseFailedUI.IsShown));
        KillAndStart();
        Assert.Equal((1100, 1), (Coins, Storefront.Offers[0].Purchases));
        TakeProblems();
    }

    [Fact]
    public void An_open_shop_drops_an_expired_offer_but_keeps_its_cards_when_a_newer_storefront_comes()
    {
        Config.Set("segmented_shop_enabled", true);
        Receive(Deal
            + """, {"offer_id": "pile", "tags": ["gold"], "steps": [{"sku": "g", "rewards": [{"id": "coin", "amount": 5}]}]}""");
        Hub.ShowShopUI(true);
        Assert.Equal((true, true, false), (HasCard("deal"), HasCard("pile"), HasCard("coins1")));
        MoveClock(TimeSpan.FromHours(1));
        RunSeconds(1.2);
        Assert.False(HasCard("deal"));
        Receive("", version: "2");
        RunSeconds(1.2);
        Assert.True(HasCard("pile"));
        Assert.Single(SentEvents.Take(), static text => text.StartsWith("shop_shown"));

        Hub.ShowShopUI(false);
        Hub.ShowShopUI(true);
        Assert.True(HasCard("coins1"));

        static bool HasCard(string name) => Hub.ShopUI.Existing!.FindBelow(name) != null;
    }

    static void Receive(string offers, string version = "1")
    {
        Storefront.Apply(Parse(offers, version));
        RunFrames(1);
    }

    void Buy()
    {
        Assert.True(IAPService.Instance.BuyShopOffer(Storefront.Visible[0], null, null, null));
        WaitForStore();
    }

    static void ApproveAndContinue()
    {
        Store.Behaviour = StoreBehaviour.Accept;
        Store.ApproveDeferred();
        AwaitDelivery();
        Hub.PurchaseCompletedUI.Get<PurchaseCompletedPopup>()!.OnActionButtonClicked();
    }
}
