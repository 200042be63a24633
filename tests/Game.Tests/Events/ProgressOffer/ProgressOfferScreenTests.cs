using Core.LiveOps;
using Core.LiveOps.ProgressOffer;
using Core.Shop;
using DorvoBrumo.IAP;
using Engine.UI.Widgets;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class ProgressOfferScreenTests : HubTest
{
    static ProgressOfferService Offer => ProgressOfferService.Instance;

    /// <summary>The offer ends with it, but the player still sees what they get.</summary>
    [Theory]
    [InlineData(60, false)]
    [InlineData(5, true)]
    [InlineData(1, true)]    // it goes on with the next
    public void The_last_claim_leaves_the_track_in_sight(int wins, bool isTimeUp)
    {
        Begin();
        var row = ShopProductRegistrar.FindRow(Offer.ProductId)!;
        ShopProductRegistrar.Grant(row, PurchaseDelivery.Simulated(row.ProductId, Offer.FeatureKey, Offer.RoundId, row.ProductId));
        LevelWinLiveOps.DebugApplyBatchWins(wins, firstTry: true, out _, out _, out _);
        for (int i = 0; Offer.OwedCount > 1; i++) Offer.ClaimStage(i);
        Open();
        if (isTimeUp) MoveClock(TimeSpan.FromMilliseconds(Offer.RemainingMs));
        RunSeconds(0.1);
        string offer = Offer.EventId;
        Hub.ProgressOfferUI.Existing!.GetAllBelow<Button>().Single(static button => button.Owner.Name == "Claim").Click();
        RunSeconds(1);
        Assert.NotEqual(offer, Offer.EventId);
        Assert.True(Hub.ProgressOfferUI.IsShown);
    }

    [Fact]
    public void It_opens_by_itself_once_for_each_player()
    {
        Begin();
        var row = ShopProductRegistrar.FindRow(Offer.ProductId)!;
        ShopProductRegistrar.Grant(row, PurchaseDelivery.Simulated(row.ProductId, Offer.FeatureKey, Offer.RoundId, row.ProductId));
        LevelWinLiveOps.DebugApplyBatchWins(5, firstTry: true, out _, out _, out _);
        MenuFlows.Enqueue<PendingClaimsSequence>(isForced: true);
        RunSeconds(1);
        Hub.ProgressOfferUI.Close();
        RunSeconds(1);
        Assert.False(MenuFlows.CanRun<PendingClaimsSequence>());
        Offer.OnPlayerSaveReset();
        Assert.True(MenuFlows.CanRun<PendingClaimsSequence>());
    }

    /// <summary>The first offer may end while the week's runs.</summary>
    [Fact]
    public void It_closes_at_the_end_though_the_next_offer_begins_at_once()
    {
        MoveClock(TimeSpan.FromDays(3));
        Begin();
        Open();
        string first = Offer.EventId;
        MoveClock(TimeSpan.FromMilliseconds(Offer.RemainingMs));
        RunSeconds(1);
        Assert.True(Offer.HasActiveEvent && Offer.EventId != first);
        Assert.False(Hub.ProgressOfferUI.IsShown);
    }

    [Theory]
    [InlineData(59, "ending_soon")]
    [InlineData(0, "offer_expired")]
    public void A_purchase_that_would_come_too_late_is_refused_with_its_reason(int secondsLeft, string reason)
    {
        Begin();
        Open();
        MoveClock(TimeSpan.FromMilliseconds(Offer.RemainingMs) - TimeSpan.FromSeconds(secondsLeft));
        SentEvents.Take();
        Hub.ProgressOfferUI.Existing!.GetAllBelow<Button>().Single(static button => button.Owner.Name == "m_buyButton").Click();
        Assert.Contains(reason, SentEvents.Take().Single(static sent => sent.StartsWith("offer_purchase_failed")));
    }

    static void Begin()
    {
        CurrentLevel.Value = 120;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
    }

    static void Open()
    {
        Hub.ProgressOfferUI.Show();
        RunSeconds(1);
        Assert.True(Hub.ProgressOfferUI.IsShown);
    }
}
