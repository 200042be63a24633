using Core.Texts;
using Core.UI;

namespace Core.LiveOps.StepOffer;

/// <summary>The step offer in the menu: its unlock level, its time left, or the free steps that an ended ladder owes.</summary>
public sealed class StepOfferMenuButton : OfferMenuButton<StepOfferService>
{
    protected override ScreenSlot Opens => Hub.StepOfferUI;

    protected override bool HasResult => Feature.HasResultsToPresent && !Hub.StepOfferUI.IsShown;

    protected override string LockedWarning =>
        Loc.Get("step_offer.unlocks_at", ("name", Loc.Get("title.StepOffer")), ("number", Feature.UnlockLevel));

    protected override MenuButtonFace ChooseFace()
    {
        if (UIController.Instance == null) return MenuButtonFace.Hidden;
        if (!Hub.StepOfferUI.IsShown) Feature.AcknowledgeEmptyResults();
        return Feature.IsUnlocked || Feature.IsScheduleWindowOpen ? base.ChooseFace() : MenuButtonFace.Hidden;
    }

    protected override void OnTapped()
    {
        if (Feature.IsVariantDetermined) base.OnTapped();
    }
}
