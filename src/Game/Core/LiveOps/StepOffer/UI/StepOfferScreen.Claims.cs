using Core.Analytics.Offers;
using Core.Economy;
using Core.Texts;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>
/// The three ways to claim a step: free, by video, by purchase. The service pays as soon as it is earned, whether this screen is
/// still there or not.
/// </summary>
public sealed partial class StepOfferScreen
{
    void OnStepButtonClicked(int index)
    {
        if (m_claimSequenceRunning || IsClosing || !Feature.IsFeatureEnabled) return;
        var kind = Feature.GetStepKind(index);
        if (index != Feature.GetCurrentStepIndex()) Hub.ShowWarningText(Loc.Get("step_offer.claim_previous_steps"));
        else if (kind == StepOfferRewardKind.Free) RunClaim(index, ClaimFree);
        else if (!Feature.HasActiveEvent)
        {
            Hub.ShowWarningText(Loc.Get("live_ops.offer_has_expired"));
            if (kind == StepOfferRewardKind.IAP) RejectPurchase(index, "offer_expired");
        }
        else RunClaim(index, kind == StepOfferRewardKind.Ad ? WatchAdAsync : BuyAsync);
    }

    /// <param name="earn">Ends when the step is claimed, or when it is clear that it won't be.</param>
    void RunClaim(int index, Func<int, Promise> earn) => RunGuarded(async () =>
    {
        var (showing, offerId) = (Showing, Feature.EventId);
        m_claimSequenceRunning = true;
        await earn(index);
        if (IsStillShowing(showing) && Feature.EventId == offerId && Feature.IsStepClaimed(index))
            await PerformClaimSequenceAsync(index);
        if (!IsStillShowing(showing)) return;
        m_claimSequenceRunning = false;
        OnServiceChanged();
    });

    static Promise ClaimFree(int index)
    {
        Feature.ClaimFreeStep(index, isAutoClaim: false);
        return Promise.Resolved();
    }

    static async Promise WatchAdAsync(int index)
    {
        if (!Hub.RequireRewardedAd(StepOfferService.AdPlacement) || !Feature.BeginAdStep(index)) return;
        await Hub.WatchRewardedAdAsync(StepOfferService.AdPlacement, Reward.ToRewards(Feature.GetStepRewards(index)),
            () => Feature.ClaimAdStep(index));
        Feature.CancelAdStep(index);
    }

    async Promise BuyAsync(int index)
    {
        string product = Feature.GetStepProductId(index);
        if (product.Length == 0)
        {
            Log.Warning($"[StepOfferScreen] IAP step {index} has no product id — check the ladder asset.");
            RejectPurchase(index, "product_missing");
            return;
        }

        var (showing, isAnswered) = (Showing, false);
        OfferPurchaseFlow.Buy(Feature.AnalyticsContext, product, OnAnswered, index, ItemsOf(index), null, optionsCount: 1);
        while (IsStillShowing(showing) && (!isAnswered || Hub.PurchaseCompletedUI.IsShown)) await Promise.YieldBeforeLateUpdate();

        void OnAnswered(bool success)
        {
            isAnswered = true;
            if (IsStillShowing(showing)) OnPurchaseComplete(index, success);
        }
    }

    static void OnPurchaseComplete(int index, bool success)
    {
        if (success && Feature.IsStepClaimed(index)) Hub.ShowPurchaseCompletedUI(true);
        else if (success)
        {
            Log.Warning($"[StepOfferScreen] purchase of step {index} completed but the service didn't grant it. "
                + "Check that its ProductId has an IsStepOffer manifest entry.");
        }
        else if (!IAPService.Instance.IsDeliveringDeferredVerdict) Hub.ShowPurchaseFailedUI(true);
    }

    static OfferItems ItemsOf(int index) => OfferItems.FromShopRewards(Feature.GetStepRewards(index));

    static void RejectPurchase(int index, string reason) => OfferPurchaseFlow.RejectLocally(
        Feature.AnalyticsContext, Feature.GetStepProductId(index), reason, index, ItemsOf(index), null, optionsCount: 1);
}
