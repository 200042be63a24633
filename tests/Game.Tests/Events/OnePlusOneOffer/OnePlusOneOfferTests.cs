using Core.LiveOps;
using Core.LiveOps.OnePlusOneOffer;
using Core.Shop;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

public sealed class OnePlusOneOfferTests : LiveOpsTest
{
    readonly int m_paid, m_free;

    public OnePlusOneOfferTests()
    {
        Level = 45;
        long now = TimeUtility.UnixMilliseconds;
        var monday = OnePlusOneOfferSchedule.Weekly([DayOfWeek.Monday], TimeSpan.Zero, 60_000, useLocalTime: false).Resolve(now);
        MoveClock(TimeSpan.FromMilliseconds(monday.NextStartMs - now));
        PassFirstLevelOfLaunch();
        Offer.Tick();
        (m_paid, m_free) = (CoinsIn(Offer.PaidRewards), CoinsIn(Offer.FreeRewards));
    }

    static OnePlusOneOfferService Offer => OnePlusOneOfferService.Instance;

    [Fact]
    public void What_we_ship_gives_no_warning() => Offer.ValidateAuthoring();

    [Theory]
    [InlineData(0, true)]
    [InlineData(4, false)]    // over, but still on record
    [InlineData(4, true)]     // cleared
    [InlineData(72, true)]    // the other day's show runs
    public void Both_packs_are_paid_once_whenever_the_purchase_comes(int hours, bool ticks)
    {
        MoveClock(TimeSpan.FromHours(hours));
        if (ticks) Offer.Tick();
        var (before, delivery) = (Coins, PurchaseDelivery.Simulated("plusone1"));
        for (int i = 0; i < 2; i++)
        {
            ShopProductRegistrar.TryGrantCatalogueRow(delivery);
            Offer.ClaimFree();
            Offer.ConsumeReveal(OnePlusOneOfferReveal.All);
            KillAndStart();
        }

        Assert.Equal(before + m_paid + m_free, Coins);
        TakeProblems();
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void Both_packs_are_paid_once_from_the_servers_record(int hours)
    {
        MoveClock(TimeSpan.FromHours(hours));
        Offer.Tick();
        int before = Coins;
        var delivery = new PurchaseDelivery
        {
            ProductId = "plusone1",
            GrantId = "iap:1",
            Origin = PurchaseOrigin.Redelivery,
            Rewards = [new("coin", m_paid)],
        };
        for (int i = 0; i < 2; i++)
        {
            Assert.True(ShopProductRegistrar.GrantDynamic(delivery));
            Offer.ClaimFree();
        }

        Assert.Equal(before + m_paid + m_free, Coins);
        TakeProblems();
    }

    [Fact]
    public void Switched_off_it_pays_the_free_pack_of_a_buyer()
    {
        int before = Coins;
        Offer.DebugSimulatePurchase();
        Config.Set("one_plus_one_offer_enabled", false);
        for (int i = 0; i < 2; i++) Offer.Tick();
        Assert.Equal((before + m_paid + m_free, true), (Coins, Offer.HasPendingReveal));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(2, 1)]
    public void Only_a_bought_show_is_followed_by_a_second_and_none_by_a_third(int purchases, int furtherShows)
    {
        int shows = 0;
        for (int i = 0; i < 3; i++)
        {
            if (i < purchases) Offer.DebugSimulatePurchase();
            Offer.DebugEndEventNow();
            Offer.SettleAwaitingFreeClaim();
            Offer.ConsumeReveal(OnePlusOneOfferReveal.All);
            Assert.False(Offer.HasActiveEvent);
            MoveClock(TimeSpan.FromHours(3));
            Offer.Tick();
            if (Offer.HasActiveEvent) shows++;
        }

        Assert.Equal(furtherShows, shows);
    }

    [Theory]
    [InlineData(24, 30, false, 1)]
    [InlineData(72, 72, true, 1)]
    [InlineData(96, 80, true, 0)]    // the earlier of two that overlap
    [InlineData(168, 1, true, 1)]
    public void The_window_is_the_open_one_or_the_next(int windowHours, int hoursAfterMonday, bool isOpen, int variant)
    {
        var window = OnePlusOneOfferSchedule.Weekly([DayOfWeek.Monday, DayOfWeek.Thursday], TimeSpan.Zero,
            windowHours * 3_600_000L, false)
            .Resolve(WeeklyWindowSchedule.ToUnixMs(new DateTime(2026, 1, 5).AddHours(hoursAfterMonday)));
        Assert.Equal((isOpen, variant), (window.Active, window.Variant));
    }
}
