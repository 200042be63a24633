/*
 * Turns watched videos into banked steps and pays them out later. BeginAd ties a video to the
 * current day, RegisterAdWatched credits it and banks the steps it reached, and ClaimBankedRewards
 * pays the bank step by step. While a day exists, m_pendingAd also holds back TickLifecycle, so a
 * successful BeginAd must be followed by RegisterAdWatched or CancelAd.
 */
using Core.Economy;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>Videos fill the bank, and the results popup empties it.</summary>
public sealed partial class WatchAndWinOfferService
{
    (string? EventId, string? AttemptId, string? ViewId)? m_pendingAd;

    public bool CanWatchAd => m_pendingAd == null && WatchAndWinOfferModel.CanWatchAd(State, NowMs);

    public bool HasBankedRewards => State.BankedSteps.Count > 0;

    public List<Reward> GetBankedRewardsAggregated() => Reward.Aggregate(WatchAndWinOfferModel.AllBankedRewards(State));

    /// <summary>Holds the day until <see cref="RegisterAdWatched"/> or <see cref="CancelAd"/>.</summary>
    public bool BeginAd(string? adAttemptId, string? viewId)
    {
        if (!CanWatchAd) return false;
        m_pendingAd = (EventId, adAttemptId, viewId);
        return true;
    }

    public void CancelAd() => m_pendingAd = null;

    public WatchAndWinOfferAdPayout RegisterAdWatched()
    {
        var ad = m_pendingAd;
        m_pendingAd = null;
        // A video held for another day, or one that finishes after settlement, earns nothing.
        // Without a held video the current day is credited.
        var payout = HasEvent && !State.Settled && (ad == null || ad.Value.EventId == EventId)
            ? CreditAd(ad?.AttemptId, ad?.ViewId) : WatchAndWinOfferAdPayout.None;
        if (!payout.Credited)
            Log.Warning(
                $"{LogTag} a rewarded ad taken in '{ad?.EventId}' paid out with that day no longer on record — "
                + "nothing credited.");
        else if (IsEnded)
            Log.Message($"{LogTag} the day '{EventId}' closed while the ad was up — credited to it anyway; it settles now.");
        // m_pendingAd must be null by now, or TickLifecycle would return early. The payout is
        // built before this because the tick may settle or clear the day.
        TickAndNotify();
        return payout;
    }

    /// <param name="isAutoClaim">The player hasn't seen the results.</param>
    public void ClaimBankedRewards(bool isAutoClaim)
    {
        if (!HasBankedRewards) return;

        // Pay takes steps out of this list, so the loop runs over a copy.
        foreach (var step in State.BankedSteps.ToArray())
        {
            var day = DayFor(step.EventId);
            // On a duplicate grant Pay has still emptied the step from the bank, but no claim is
            // reported for it.
            if (Pay(step).AppliedReason == ChangeReasons.Duplicate) continue;
            SendStepClaimed(step, day, isAutoClaim);
            TrySettleAllClaimed(day);
        }

        RaiseChanged();
    }

    WatchAndWinOfferAdPayout CreditAd(string? attemptId, string? viewId)
    {
        var reached = WatchAndWinOfferModel.RecordAdWatched(State);
        // Each step gets its grant id here and keeps it until it is paid, which lets a repeated
        // payment be recognised as a duplicate.
        var banked = reached.ConvertAll(index =>
            WatchAndWinOfferModel.BankStep(State, index, GetStepRewards(index), GrantIds.New(), attemptId));
        Save();
        foreach (var step in banked) SendStepReached(step, viewId);
        return new(EventId, Progress01, AdsWatched, reached, reached.ConvertAll(GetStepRewards));
    }

    GrantResult Pay(WatchAndWinOfferBankedStep step)
    {
        var transaction = EconomyTransaction.For(EconomySources.Offer(FeatureKey), PaymentMethod.Ad)
            .WithOffer(FeatureKey, step.EventId).WithGrant(step.GrantId).WithAnnouncement(AnnouncementSource.ResultClaim);
        if (step.StepNumber is { } number) transaction.WithSourceId(number);
        using var saveStep = GlobalSave.BeginStep();
        var result = EconomyService.Instance.Grant(Reward.ToRewards(step.Rewards), transaction);
        WatchAndWinOfferModel.RemoveBankedStep(State, step.GrantId);
        Save();
        return result;
    }

    /// <summary>
    /// A banked step can outlive its day, so the previous day is searched too; null if the id
    /// matches neither.
    /// </summary>
    WatchAndWinOfferState? DayFor(string? eventId) =>
        HasEvent && EventId == eventId ? State : State.PreviousDay?.EventId == eventId ? State.PreviousDay : null;
}
