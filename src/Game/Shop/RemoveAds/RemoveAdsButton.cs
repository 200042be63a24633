using Core.Analytics.Offers;
using Core.Events;
using Core.LiveOps;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;

namespace Core.Shop;

/// <summary>The menu button that opens <see cref="RemoveAdsPopup"/>. It disappears once there are no ads left to remove.</summary>
public sealed class RemoveAdsButton
    : Component, ILiveOpsPrioritizedButton, ILiveOpsButtonPriority, IEventHandler<RemoveAdsPurchasedEvent>
{
    const string Placement = "main_menu";

    bool m_shownReportPending;

    public ILiveOpsButtonPriority PrioritySource => this;

    public LiveOpsButtonId ButtonId => new("RemoveAds", LiveOpsButtonGroup.PinnedOffer, 0);

    public double CalculatePriorityScore() => 0;

    public override void OnEnable()
    {
        Service.EventManager.AddListener(this);
        m_shownReportPending = true;
        IAPService.Instance.Initialized += Refresh;
        IAPService.Instance.Purchased += OnPurchased;
        BackendService.Instance.RemoteConfig.Applied += Refresh;
        Refresh();
    }

    public override void OnUpdate()
    {
        if (!m_shownReportPending) return;
        m_shownReportPending = false;
        NoAdsOfferSurface.CurrentInstanceId = ShopOfferSurface.NewShowingId();
        OfferShownTracker.Report(true, RemoveAdsPopup.CurrentOffer(), Placement, OfferMenuVisits.TriggerFor(0), null, 1);
    }

    public override void OnDisable()
    {
        Service.EventManager.RemoveListener(this);
        OfferShownTracker.Hide(RemoveAdsPopup.OfferType, Placement);
        IAPService.Instance.Initialized -= Refresh;
        IAPService.Instance.Purchased -= OnPurchased;
        BackendService.Instance.RemoteConfig.Applied -= Refresh;
    }

    public void OnEventReceived(ref RemoveAdsPurchasedEvent evt) => Refresh();

    [Callable]
    public void OpenOffer() => UIController.Instance!.RemoveAdsPopup.Show();

    void OnPurchased(string productId) => Refresh();

    void Refresh()
    {
        if (PurchaseFlowController.OwnsPermanentAdRemoval()) Owner.SetActive(false);
    }
}
