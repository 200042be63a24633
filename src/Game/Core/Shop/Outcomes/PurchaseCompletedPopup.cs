using Core.UI;

namespace Core.Shop;

/// <summary>Says that a purchase went through. Its button leads on to the reveal, if there is one.</summary>
public sealed class PurchaseCompletedPopup : Popup
{
    [Callable]
    public void OnActionButtonClicked()
    {
        if (PurchaseFlowController.Instance != null) PurchaseFlowController.Instance.RevealPendingRewards();
        Hide();
    }

    /// <summary>However it is closed, starts the timed rewards that were deferred for a reveal that won't come.</summary>
    protected override void OnClosed()
    {
        if (PurchaseFlowController.Instance != null) PurchaseFlowController.Instance.DiscardPendingRewards();
    }
}
