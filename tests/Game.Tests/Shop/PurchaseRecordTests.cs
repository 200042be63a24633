using Core.Analytics.Offers;
using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.ProgressOffer;
using Core.Lives;
using Core.Shop.Data;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Game.Tests.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace Game.Tests.Shop;

public sealed class PurchaseRecordTests : OnlineTest
{
    static IAPService Purchases => IAPService.Instance;

    [Fact]
    public void The_server_counts_a_storefront_purchase_in_place_of_the_device()
    {
        Server.Change(static state => state.Shop = StorefrontTests.Parse(StorefrontTests.Deal));
        StartInSync();
        Until(static () => Purchases.IsProductAvailable("bundle1_a"));
        Purchases.BuyShopOffer(Backend.Shop!.Visible[0], null, null, null);
        Until(static () => !Purchases.IsPurchaseInFlight && !Purchases.HasPendingUploads);

        var record = Assert.Single(Account.Purchases);
        Assert.Equal(
            ("deal", 0, 1.99f, record.TransactionId), (record.ShopOfferId, record.ShopStep, record.USDPrice, record.PurchaseToken));
        Assert.Equal((1100, 1, 0), (Coins.Value, Backend.Shop.Offers[0].Purchases, Backend.Shop.UnconfirmedPurchases("deal", "")));
    }

    [Theory]
    [InlineData("bundle1", 4000, 5)]
    [InlineData("plusone1", 7000, 3)]    // both packs
    public void A_record_that_the_save_lacks_is_replayed_whole_and_once(string product, int coins, int dust)
    {
        StartInSync();
        Until(static () => Save.KeyExists("iap_seeded"));
        Purchases.Buy(product, null);
        Until(static () => !Purchases.IsPurchaseInFlight && !Purchases.HasPendingUploads);
        string player = Backend.PlayerId;
        var (rewards, tags) = (Account.Purchases[0].Rewards, Account.Purchases[0].ShopTags);
        var elsewhere = new IAPRecord { ProductId = product, TransactionId = "other", Rewards = rewards, ShopTags = tags };
        Server.Change(state => state.Accounts[player].Purchases.AddRange(elsewhere, elsewhere));
        Purchases.ReconcileWithBackend();
        Until(static () => Purchases.History.PurchaseCount == 2);
        Start();
        Until(static () => Purchases.History.DebugLastHistorySync.Contains("merged"));

        Assert.Equal((coins, dust), (Coins.Value, EconomyService.Instance.GetBalance(GameResourceType.FairyDust)));
    }

    [Fact]
    public void What_an_account_had_bought_before_the_game_kept_a_list_is_not_paid_again()
    {
        StartInSync();
        Until(static () => Save.KeyExists("iap_seeded"));
        Config.Delete("iap_seeded");
        string player = Backend.PlayerId;
        Server.Change(state => state.Accounts[player].Purchases.Add(new() { ProductId = "coins1", TransactionId = "old" }));
        for (int i = 0; i < 2; i++)
        {
            Purchases.ReconcileWithBackend();
            Until(static () => Save.KeyExists("iap_seeded") && !Save.HasPendingUpdates);
        }

        Until(static () => Purchases.History.PurchaseCount == 1);
        Assert.Equal(1000, Coins.Value);
    }

    [Fact]
    public void Records_that_arrive_after_a_change_of_accounts_are_paid_to_neither()
    {
        const string Other = "other";
        StartInSync();
        Until(static () => Save.KeyExists("iap_seeded"));
        Account.Purchases.Add(new() { ProductId = "coins1", TransactionId = "theirs" });
        Server.Faults.Delay = TimeSpan.FromSeconds(1);
        Purchases.ReconcileWithBackend();
        Until(() => CallsOf("GetIAPRecords") > 1 && Server.Faults.IsHolding);

        // The connection, the login and the save are another account's by then.
        Backend.Player!.Id = Other;
        Config.Set("firebase_user_id", Other);
        GlobalSave.WriteString(GlobalSave.PrivatePrefix + "player_save_owner_uid", Other);
        Assert.True(IAPService.CanReconcile);
        while (Server.Faults.IsHolding) Step();
        for (int i = 0; i < 20; i++) Step();
        Assert.Equal((1000, 0), (Coins.Value, Purchases.History.PurchaseCount));
    }

    [Fact]
    public void A_record_that_a_newer_save_lacks_is_paid_as_soon_as_that_is_played()
    {
        StartInSync();
        Until(static () => Save.KeyExists("iap_seeded") && !Save.HasPendingUpdates);
        string player = Backend.PlayerId;
        Server.WriteSave(player, "Int_Coin", 5000);
        Server.Change(state => state.Accounts[player].Purchases.Add(new() { ProductId = "coins1", TransactionId = "elsewhere" }));
        bool isPlaying = true, isConnected = false;
        PlayerSaveService.ConfigureResetUi(() => isPlaying, null, null);
        Backend.Connected += () => isConnected = true;
        Server.CutConnections();
        Until(() => isConnected && Save.IsResetPending);
        isPlaying = false;
        Until(static () => Coins.Value == 6000);
    }

    [Fact]
    public void Endless_lives_that_another_device_has_bought_begin_when_its_save_arrives()
    {
        StartInSync();
        Server.WriteSave(Backend.PlayerId, "PendingUnlimitedLivesMs", 3_600_000);
        Server.WriteSave(Backend.PlayerId, "plb_unlimited_pending_ms_barrage_unlimited", 3_600_000);
        Server.CutConnections();
        Until(static () => LifeService.Instance.HasUnlimited && PreLevelUnlimitedApplier.IsActive(GameResourceType.BarrageUnlimited));
        Sync();
    }

    [Fact]
    public void Savings_that_are_replayed_after_their_offer_pay_what_was_reached()
    {
        StartInSync();
        Until(static () => Save.KeyExists("iap_seeded"));
        Level.Value = 100;
        MainSequenceService.Instance.ExitInitialPhase();
        var offer = ProgressOfferService.Instance;
        offer.Tick();
        for (int i = 0; i < 6; i++) offer.OnLevelWon(100);
        long reached = Reward.Total(offer.Track.BuildRewards(offer.GetClaimableStages()), GameResourceType.Coin);
        OfferPurchaseFlow.Buy(offer.AnalyticsContext, offer.ProductId, null, null, OfferItems.None, null, 1);
        Until(static () => !Purchases.IsPurchaseInFlight && !Purchases.HasPendingUploads);

        int coins = Coins.Value;
        offer.DebugEndEventNow();
        var (player, sold) = (Backend.PlayerId, Account.Purchases[0]);
        var elsewhere = new IAPRecord { ProductId = sold.ProductId, TransactionId = "other", ShopTags = sold.ShopTags };
        Server.Change(state => state.Accounts[player].Purchases.Add(elsewhere));
        Purchases.ReconcileWithBackend();
        Until(static () => Purchases.History.PurchaseCount == 2);
        Assert.True(reached > 0);
        Assert.Equal(coins + reached, Coins.Value);
    }
}
