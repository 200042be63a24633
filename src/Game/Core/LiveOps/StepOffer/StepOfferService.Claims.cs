using Core.Analytics.Offers;
using Core.Economy;

namespace Core.LiveOps.StepOffer;

/// <summary>Claims by a tap and by a video. Free steps can be taken for as long as their offer is on record.</summary>
public sealed partial class StepOfferService
{
    /// <summary>The step whose video is showing, and the offer in which it began.</summary>
    (int Index, string EventId)? m_pendingAd;

    public void ClaimFreeStep(int index, bool isAutoClaim)
    {
        if (IsFeatureEnabled && ValidateClaimable(index, StepOfferRewardKind.Free)) GrantFreeStep(index, isAutoClaim);
    }

    /// <returns>Whether the video may be shown. It then pays even if the window closes meanwhile.</returns>
    public bool BeginAdStep(int index)
    {
        if (!CanWatch(index, "requested after the window closed — no ad shown.")) return false;
        m_pendingAd = (index, EventId);
        return true;
    }

    public void CancelAdStep(int index)
    {
        if (m_pendingAd?.Index == index) m_pendingAd = null;
    }

    public bool ClaimAdStep(int index)
    {
        bool canClaim = m_pendingAd?.Index == index
            ? TakePendingAd(index) : CanWatch(index, "finished after the window closed — nothing granted.");
        if (!canClaim) return false;
        GrantStepRewards(index, TransactionFor(index, PaymentMethod.Ad), (items, grantId) =>
            OfferAnalytics.SendStepClaimed(AnalyticsContext, index, StepTypeOf(index), items, isAutoClaim: false, grantId,
                LifecycleCustom().Add("claim_method", "ad").Add("ad_placement", AdPlacement)));
        return true;
    }

    void GrantFreeStep(int index, bool isAutoClaim) =>
        GrantStepRewards(index, TransactionFor(index, PaymentMethod.Free), (items, grantId) =>
            OfferAnalytics.SendStepClaimed(AnalyticsContext, index, StepTypeOf(index), items, isAutoClaim, grantId,
                LifecycleCustom()));

    bool CanWatch(int index, string ifClosed)
    {
        if (!IsFeatureEnabled || !ValidateClaimable(index, StepOfferRewardKind.Ad)) return false;
        if (!HasActiveEvent) Log.Warning($"{LogTag} ad step {index} {ifClosed}");
        return HasActiveEvent;
    }

    bool TakePendingAd(int index)
    {
        bool isSameOffer = m_pendingAd?.EventId == EventId;
        m_pendingAd = null;
        if (!isSameOffer) Log.Warning($"{LogTag} ad step {index} finished after its run rolled over — nothing granted.");
        return isSameOffer && ValidateClaimable(index, StepOfferRewardKind.Ad);
    }

    bool ValidateClaimable(int index, StepOfferRewardKind expectedKind) => ValidateClaimable(index, expectedKind, out _);

    bool ValidateClaimable(int index, StepOfferRewardKind expectedKind, out string? refusal)
    {
        int current = GetCurrentStepIndex();
        (refusal, string? warning) =
            StepAt(index) is not { } step ? ("invalid_index", $"invalid step index {index}")
            : index != current ? ("out_of_order", $"tried to claim step {index} out of order (current is {current})")
            : step.Kind != expectedKind ? ("wrong_step_kind", $"step {index} is {step.Kind}, expected {expectedKind}")
            : !State.HasEvent ? ("no_active_instance", $"tried to claim step {index} with no offer on record")
            : default((string?, string?));
        if (warning != null) Log.Warning($"{LogTag} {warning}");
        return refusal == null;
    }

    EconomyTransaction TransactionFor(int index, PaymentMethod payment) => EconomyTransaction.For(FeatureKey, payment)
        .WithSourceId(index).WithOffer(FeatureKey, EventId).WithGrant(GrantIdForClaim(index));

    string GrantIdForClaim(int index) => GetStepGrantId(index) is { Length: > 0 } stored ? stored : GrantIds.New();

    /// <summary>Pays the current step and moves the ladder on, in one step of the save.</summary>
    /// <param name="reportClaim">Gets the step's rewards and its grant id.</param>
    void GrantStepRewards(int index, EconomyTransaction transaction, Action<OfferItems, string?> reportClaim)
    {
        var rewards = Reward.ToRewards(GetStepRewards(index));
        bool pays = !IsStepPreGranted(index);
        using (GlobalSave.BeginStep())
        {
            bool wasPaidBefore = pays && rewards.Count > 0
                && EconomyService.Instance.Grant(rewards, transaction).AppliedReason == ChangeReasons.Duplicate;

            // A purchase of an earlier offer that is delivered again must not use up this offer's step.
            if (wasPaidBefore && transaction.GrantId != GetStepGrantId(index)) return;
            State.Progress = index + 1;
            State.PurchaseGuid = transaction.PurchaseGuid ?? State.PurchaseGuid;
            SetStepGrantId(index, transaction.GrantId);
            MintCurrentGrantId();
            Save();
        }

        if (pays) reportClaim(OfferItems.FromRewards(rewards), transaction.GrantId);
        SendCurrentStepReached(LifecycleCustom());
        RaiseChanged();
    }
}
