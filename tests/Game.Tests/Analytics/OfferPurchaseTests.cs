using Core.Analytics.Offers;
using DorvoBrumo.IAP;

namespace Game.Tests.Analytics;

public sealed class OfferPurchaseTests : GameTest
{
    static readonly OfferContext s_offer = new("special_offer", "i", "o");

    public OfferPurchaseTests()
    {
        IAPService.Instance.EnsureProducts(["sku"]);
        RunFrames(1);
    }

    [Theory]
    [InlineData("product_unavailable", false)]
    [InlineData("purchase_in_flight", true)]
    public void A_refused_purchase_says_why_and_leaves_an_earlier_one_alone(string reason, bool isAvailable)
    {
        Assert.True(Buy(out _));
        string? first = OfferPurchaseLedger.Entries.Single().PurchaseGuid;
        Store.Find("sku")!.IsAvailable = isAvailable;
        SentEvents.Take();

        Assert.False(Buy(out bool? answer));
        Assert.False(answer);
        Assert.Equal(first, OfferPurchaseLedger.Entries.Single().PurchaseGuid);
        string[] sent = SentEvents.Take();
        Assert.StartsWith("offer_purchase_clicked", sent[0]);
        Assert.Contains($"\"failure_stage\":\"local\",\"reason\":\"{reason}\"", sent[1]);
    }

    [Fact]
    public void A_purchase_is_reported_as_one_of_its_offer()
    {
        Assert.True(OfferPurchaseFlow.Buy(s_offer, "coins1", static _ => { }, null, OfferItems.FromShopRewards([]), null, 1, null));
        WaitForStore();
        Assert.Single(SentEvents.Take(), static sent => sent.StartsWith("offer_purchased {\"offer_type\":\"special_offer\""));
        Assert.Empty(OfferPurchaseLedger.Entries);
    }

    [Fact]
    public void The_stores_answer_finds_its_offer_after_a_restart()
    {
        Buy(out _);
        KillAndStart();
        OfferPurchaseTracker.OnDelivered(
            new PurchaseDelivery { ProductId = "sku", PurchaseGuid = "of an earlier tap", TransactionId = "t" });
        Assert.Contains("\"purchased_item\":\"coin\",\"purchased_amount\":50", Assert.Single(SentEvents.Take()));
        Assert.Empty(OfferPurchaseLedger.Entries);
        Assert.True(OfferPurchaseTracker.TryTakeLastGranted("sku", out var offer));
        Assert.Equal(s_offer, offer);
        Assert.False(OfferPurchaseTracker.TryTakeLastGranted("sku", out _));

        // A purchase restored on a new install doesn't count as a new one.
        Buy(out _);
        SentEvents.Take();
        OfferPurchaseTracker.OnDelivered(new PurchaseDelivery { ProductId = "sku", Origin = PurchaseOrigin.Restore });
        Assert.Empty(SentEvents.Take());
        Assert.Empty(OfferPurchaseLedger.Entries);
    }

    [Theory]
    [InlineData(30, 0, 1)]
    [InlineData(30, 1, 0)]
    public void A_purchase_that_nobody_answers_is_given_up_after_thirty_days(int days, int milliseconds, int left)
    {
        Buy(out _);
        SentEvents.Take();
        MoveClock(TimeSpan.FromDays(days) + TimeSpan.FromMilliseconds(milliseconds));
        OfferPurchaseLedger.PruneExpired();
        Assert.Equal(left, OfferPurchaseLedger.Entries.Count);
        Assert.Equal(1 - left, SentEvents.Take().Count(static text => text.Contains("\"reason\":\"timeout\"")));
    }

    [Fact]
    public void An_offer_is_shown_once_until_it_is_out_of_sight()
    {
        Show(true);
        Show(true);
        Assert.Single(SentEvents.Take());
        foreach (var hide in (Action[])[() => Show(false), () => OfferShownTracker.Hide("special_offer", "shop"),
            () => OfferShownTracker.ResetPlacement("shop")])
        {
            hide();
            Show(true);
            Assert.Single(SentEvents.Take());
        }

        static void Show(bool visible) => OfferShownTracker.Report(visible, s_offer, "shop", "manual", null, 1);
    }

    static bool Buy(out bool? answer)
    {
        bool? heard = null;
        bool isStarted =
            OfferPurchaseFlow.Buy(s_offer, "sku", result => heard = result, null, OfferItems.Single("coin", 50), null, 1);
        answer = heard;
        return isStarted;
    }
}
