using Core.LiveOps;
using Core.LiveOps.OnePlusOneOffer;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class OnePlusOneOfferScreenTests : HubTest
{
    [Fact]
    public void A_claim_is_shown_to_its_end_though_the_offer_is_switched_off()
    {
        CurrentLevel.Value = 120;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        Hub.OnePlusOneOfferUI.Show();
        OnePlusOneOfferService.Instance.DebugSimulatePurchase();
        RunSeconds(1);
        var warning = Hub.WarningTextPlayer!.Owner.GetBelow<Text>(includeInactive: true)!;
        warning.Value = "";
        Hub.OnePlusOneOfferUI.Existing!.Get<OnePlusOneOfferScreen>()!.OnFreeClicked();
        Config.Set("one_plus_one_offer_enabled", false);
        Config.Set("ab_oneplusoneoffer_enabled", false);
        RunSeconds(0.5);
        Assert.True(Hub.OnePlusOneOfferUI.IsShown);
        RunSeconds(2);
        Assert.False(Hub.OnePlusOneOfferUI.IsShown);
        Assert.Equal("", warning.Value);
    }
}
