using Core.UI;

namespace Core.Shop;

/// <summary>Says that a purchase went through. Its button leads on to the reveal, if there is one.</summary>
public sealed class PurchaseCompletedPopup : Popup
{
    ReferenceCountedBlocker.BlockerState m_freeInput;

    [Callable]
    public void OnActionButtonClicked()
    {
        if (PurchaseFlowController.Instance != null) PurchaseFlowController.Instance.RevealPendingRewards();
        Close();
    }

    /// <summary>A late payment may open it while the screen below holds the input for an animation.</summary>
    protected override void OnOpen() => m_freeInput = UIInputBlocker.Instance.SaveAndReset();

    /// <summary>However it is closed, starts the timed rewards that were deferred for a reveal that won't come.</summary>
    protected override void OnClosed()
    {
        m_freeInput.Dispose();
        if (PurchaseFlowController.Instance != null) PurchaseFlowController.Instance.DiscardPendingRewards();
    }
}
