using Core.Analytics.Offers;
using Core.Shop;
using Core.Texts;
using Core.UI;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The two buckets. Buying the first unlocks the second, and taking that leads on to the reveal.</summary>
public sealed class OnePlusOneOfferScreen : PaidOfferPopup<OnePlusOneOfferService>
{
    [Authored] OnePlusOneOfferPackageView m_paidPackage = null!;
    [Authored] OnePlusOneOfferPackageView m_freePackage = null!;
    [Authored] StorePrice m_price = null!;
    [Authored] float m_freeClaimHoldSeconds = 0.8f;

    /// <summary>Between the paid pack's tick and the breaking of the lock.</summary>
    [Authored] float m_unlockDelaySeconds = 0.45f;

    /// <summary>A purchase or claim is being shown step by step.</summary>
    bool m_isPresenting;

    protected override int? StepNumber => 0;

    protected override bool StaysWhenSwitchedOff => m_isPresenting || base.StaysWhenSwitchedOff;

    protected override bool IsRoundGone => !Feature.HasActiveEvent && !Feature.IsAwaitingFreeClaim;

    [Callable]
    public void OnBuyClicked()
    {
        if (!m_isPresenting && !Feature.Purchased) Buy(Feature.AnalyticsContext, OfferItems.FromShopRewards(Feature.PaidRewards));
    }

    [Callable]
    public void OnFreeClicked()
    {
        if (m_isPresenting || IsPurchaseInFlight) return;
        if (!Feature.Purchased) Hub.ShowWarningText(Loc.Get("one_plus_one_offer.buy_to_claim"));
        else if (Feature.CanClaimFree) Present(ClaimFreeAsync);
    }

    [Callable]
    public void OnCloseClicked()
    {
        if (IsClosing) return;
        Close();
        Feature.SettleAwaitingFreeClaim();
        MenuFlows.Enqueue<OnePlusOneOfferEndRewardSequence>(isForced: true);
    }

    protected override void OnOpen()
    {
        m_isPresenting = false;
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyScreenClosed();
    }

    protected override void OnPurchaseComplete(bool success)
    {
        if (success && IsOpen && Feature.Purchased) Present(PlayPurchasePresentationAsync);
    }

    protected override void Refresh()
    {
        m_paidPackage.SetInteractable(Feature.CanPurchase && !IsPurchaseInFlight);
        if (IsPurchaseInFlight || m_isPresenting) return;
        if (IsRoundGone)
        {
            OnCloseClicked();
            return;
        }

        m_price.Show(Feature.ProductId);
        m_paidPackage.Bind(Feature.PaidRewards);
        m_freePackage.Bind(Feature.FreeRewards);
        m_paidPackage.SetState(Feature.Purchased ? OnePlusOneOfferPackageState.Claimed : OnePlusOneOfferPackageState.Available);
        m_freePackage.SetState(Feature.Purchased ? OnePlusOneOfferPackageState.Available : OnePlusOneOfferPackageState.Locked);
    }

    void Present(Func<Promise> steps) => RunGuarded(async () =>
    {
        int showing = Showing;
        m_isPresenting = true;
        await steps();
        if (!IsStillShowing(showing)) return;
        m_isPresenting = false;
        Refresh();
    });

    async Promise PlayPurchasePresentationAsync()
    {
        do await Promise.YieldBeforeLateUpdate();
        while (IsOpen && Hub.PurchaseCompletedUI.IsShown);
        if (!IsOpen) return;
        using var block = UIInputBlocker.Instance.Block();
        m_paidPackage.SetState(OnePlusOneOfferPackageState.Claimed);
        await Promise.Wait(m_unlockDelaySeconds);
        if (IsOpen && Feature.CanClaimFree) await m_freePackage.PlayUnlockAsync();
    }

    async Promise ClaimFreeAsync()
    {
        using var block = UIInputBlocker.Instance.Block();
        Feature.ClaimFree();
        m_freePackage.SetState(OnePlusOneOfferPackageState.Claimed);
        await Promise.Wait(m_freeClaimHoldSeconds);
    }
}
