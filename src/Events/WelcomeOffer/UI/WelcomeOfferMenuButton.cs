using Core.UI;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>The welcome offer in the menu. It also clears an offer that has ended behind a closed screen.</summary>
public sealed class WelcomeOfferMenuButton : OfferMenuButton<WelcomeOfferService>
{
    protected override ScreenSlot Opens => Hub.WelcomeOfferUI;

    protected override bool HasResult => Feature.HasPendingRevealRewards && !Hub.WelcomeOfferResults.IsShown;

    public override void OnEnable()
    {
        base.OnEnable();
        Feature.Changed += OfferReveal;
    }

    public override void OnDisable()
    {
        base.OnDisable();
        Feature.Changed -= OfferReveal;
    }

    protected override void OnRefreshed()
    {
        base.OnRefreshed();
        if (Feature.HasUnseenResults && UIController.Instance != null && !Hub.WelcomeOfferUI.IsShown) Feature.AcknowledgeResults();
    }

    protected override void OnTapped()
    {
        if (Feature.HasPendingRevealRewards) MenuFlows.Enqueue<WelcomeOfferEndRewardSequence>();
        else base.OnTapped();
    }

    /// <summary>For a payment that came late. An open screen leads on to the reveal itself.</summary>
    void OfferReveal()
    {
        if (UIController.Instance != null && Feature.HasPendingRevealRewards && !Hub.WelcomeOfferUI.IsShown)
            MenuFlows.Enqueue<WelcomeOfferEndRewardSequence>();
    }
}
