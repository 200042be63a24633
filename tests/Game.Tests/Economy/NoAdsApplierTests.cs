using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Ads;

namespace Game.Tests.Economy;

public sealed class NoAdsApplierTests : GameTest
{
    [Fact]
    public void Minutes_without_ads_add_up_and_are_given_back_together()
    {
        Grant(GameResourceType.TimedNoAds, 30);
        Grant(GameResourceType.TimedNoAds, 30);
        KillAndStart();
        Pass(TimeSpan.FromMinutes(59));
        Assert.True(AppLovinMaxService.Instance.AdsRemoved);
        SentEvents.Take();

        Pass(TimeSpan.FromMinutes(2));
        Assert.False(AppLovinMaxService.Instance.AdsRemoved);
        Assert.Contains("\"spending_no_ads_timed\":60,\"source\":\"no_ads_timed_expired\",\"source_id\":\"2026-01-05T11:00:00Z\"",
            Assert.Single(SentEvents.Take()));
        Assert.Equal((0, 0), (NoAdsApplier.RunMinutes, NoAdsApplier.RunEndMs));
    }

    [Fact]
    public void Ads_are_removed_for_good_once()
    {
        Assert.True(Grant(GameResourceType.NoAds, 1).Applied);
        KillAndStart();
        Assert.True(AppLovinMaxService.Instance.AdsRemoved);
        Assert.Equal("owned", Grant(GameResourceType.NoAds, 1).AppliedReason);
    }

    static GrantResult Grant(GameResourceType type, long amount) =>
        EconomyService.Instance.Grant(type, amount, EconomyTransaction.For("test", PaymentMethod.Free));
}
