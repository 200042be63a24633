using Core.LiveOps.WelcomeOffer;
using Core.Lives;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

public sealed class WelcomeOfferTests : LiveOpsTest
{
    public WelcomeOfferTests()
    {
        Level = 33;
        Config.Set("welcome_offer_config", """{"welcome_offer_min_session":1,"welcome_offer_rewards":[{"t":0,"a":70}]}""");
        Play();
    }

    static WelcomeOfferService Offer => WelcomeOfferService.Instance;

    [Fact]
    public void An_opening_is_reported_as_a_view_and_then_as_a_showing()
    {
        SentEvents.Take();
        Offer.NotifyScreenOpened(Core.Analytics.OpenCause.Auto);
        Assert.Equal(["offer_view_open", "offer_shown"], SentEvents.Take().Select(static sent => sent.Split(' ')[0]));
    }

    [Theory]
    [InlineData(0, false, 70)]
    [InlineData(49, false, 70)]     // run out, but still on record
    [InlineData(49, true, null)]    // gone: the catalogue's row
    public void A_purchase_is_paid_once_whenever_it_comes(int hours, bool isCleared, int? paid)
    {
        Config.Set("welcome_offer_config", "");
        QuitAndStart(TimeSpan.FromHours(hours));
        if (isCleared) Offer.AcknowledgeResults();
        var (before, delivery) = (Coins, PurchaseDelivery.Simulated("welcome"));
        ShopProductRegistrar.TryGrantCatalogueRow(delivery);
        ShopProductRegistrar.TryGrantCatalogueRow(delivery);
        Assert.Equal(before + (paid ?? CoinsIn(ShopProductRegistrar.FindRow("welcome")!.Rewards)), Coins);
        TakeProblems();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Minutes_wait_until_they_are_shown(bool isCleared)
    {
        var row = new ShopManifestEntry { ProductId = "welcome", IsWelcomeOffer = true };
        row.Rewards.Add(new ShopReward { Type = GameResourceType.InfiniteLives, Amount = 30 });
        Config.Set("welcome_offer_config", """{"welcome_offer_min_session":1,"welcome_offer_rewards":[{"t":4,"a":30}]}""");
        Offer.DebugResetEvent();
        Offer.DebugEndEventNow();
        if (isCleared) Offer.AcknowledgeResults();

        ShopProductRegistrar.Grant(row, delivery: null);
        Assert.Equal((false, true), (LifeService.Instance.HasUnlimited, LifeService.Instance.HasPendingUnlimited));
        TakeProblems();
    }

    [Fact]
    public void It_never_comes_back()
    {
        Assert.True(Offer.NeedsStartIntro);
        QuitAndStart(TimeSpan.FromHours(49));
        Offer.AcknowledgeResults();
        QuitAndStart();
        Play();
        Assert.False(Offer.HasActiveEvent);
    }

    [Theory]
    [InlineData("$2.99", 2.99, "$9.99")]
    [InlineData("480 ₽", 480, "1601 ₽")]
    [InlineData("1.234,56 zł", 1234.56, "4115,99 zł")]
    public void The_old_price_keeps_the_stores_form(string price, double amount, string old) =>
        Assert.Equal(old, WelcomeOfferScreen.BuildBasePrice(price, (decimal)amount));

    static void Play()
    {
        PassFirstLevelOfLaunch();
        Offer.Tick();
    }
}
