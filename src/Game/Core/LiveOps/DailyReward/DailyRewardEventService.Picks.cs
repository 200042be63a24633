using Core.Economy;

namespace Core.LiveOps.DailyReward;

/// <summary>The first pick, and paying and revealing the rewards of both.</summary>
public sealed partial class DailyRewardEventService
{
    public DailyRewardPool Pool =>
        State is { HasEvent: true, Cards: { } own } ? new(own) : new(DailyRewardEventConfig.Settings.Cards);

    public int CardCount => Pool.Count > 0 ? DailyRewardsRewardConfig.CardCount : 0;
    public int WonRewardIndex => State.WonRewardIndex;
    public Reward? WonReward => Pool.RewardAt(WonRewardIndex);
    public bool HasSelection => State.HasEvent && State.HasSelection;
    public int SelectedCardIndex => State.SelectedCardIndex;
    public bool CanSelectCard => State.HasEvent && !State.Settled && !HasSelection && WonRewardIndex >= 0;
    public bool IsFirstRevealDone => State.HasEvent && State.RewardRevealed;
    public bool IsFirstRewardOwed => State.RewardGranted && !State.RewardRevealed && WonReward != null;
    public bool IsBonusRewardOwed => State.BonusRewardGranted && !State.BonusRevealed && BonusWonReward != null;
    public bool HasPendingRevealRewards => HasSelection && (IsFirstRewardOwed || IsBonusRewardOwed);

    /// <summary>Paid, and not yet shown.</summary>
    public List<Reward> PendingRevealRewards => [.. PendingReveals().Select(static reveal => reveal.Reward)];

    /// <summary>The rewards are due to be shown. They wait for a bonus pick that is bought, and are then shown together.</summary>
    public bool ParkPendingRevealRewards => HasPendingRevealRewards && !IsBonusPickPending;

    /// <summary>Null while the card lies face down.</summary>
    public Reward? GetCardReward(int cardIndex)
    {
        if (!HasSelection || (IsBonusBoard && !HasBonusSelection)) return null;
        var layout = IsBonusBoard ? State.BonusCardRewardIndices : State.CardRewardIndices;
        return cardIndex >= 0 && cardIndex < layout.Count ? Pool.RewardAt(layout[cardIndex]) : null;
    }

    /// <returns>Whether the pick was taken and paid.</returns>
    public bool SelectCard(int cardIndex)
    {
        if (!IsFeatureEnabled || !State.HasEvent || HasSelection || State.Settled) return false;
        if (cardIndex < 0 || cardIndex >= CardCount) return Refuse($"card {cardIndex} is outside the {CardCount}-card board.");
        if (WonRewardIndex < 0)
            return Refuse("no winning reward was rolled for this run — check the pool's weights. Selection ignored.");

        using var step = GlobalSave.BeginStep();
        State.SelectedCardIndex = cardIndex;
        State.CardRewardIndices = DailyRewardPool.LayOut(cardIndex, WonRewardIndex, Pool.RewardIndices);
        GrantWonReward(isAutoClaim: false);
        SettleEvent();
        return true;
    }

    public void ConsumePendingRevealRewards()
    {
        if (!IsFeatureEnabled || !HasPendingRevealRewards) return;
        State.BonusOfferKept |= OffersSecondRound && IsAdPickAvailable;
        State.RewardRevealed |= IsFirstRewardOwed;
        State.BonusRevealed |= IsBonusRewardOwed;
        Save();
        if (IsSecondChanceAvailable) RaiseChanged();
        else StartNextEvent();
    }

    static bool Refuse(string why)
    {
        Log.Warning($"{LogTag} {why}");
        return false;
    }

    IEnumerable<(string StepId, Reward Reward)> PendingReveals()
    {
        if (!HasSelection) yield break;
        if (IsFirstRewardOwed) yield return (CardPickStep, WonReward!.Value);
        if (IsBonusRewardOwed) yield return (BonusPickStep, BonusWonReward!.Value);
    }

    void GrantWonReward(bool isAutoClaim)
    {
        if (!HasSelection || State.RewardGranted || WonReward is not { } reward) return;
        State.GrantId = OrNewGrantId(State.GrantId);
        if (PayOut(reward, State.GrantId, isBonus: false)) SendPickPaid(reward, isBonus: false, isAutoClaim);
    }

    void GrantBonusReward(bool isAutoClaim)
    {
        if (!HasBonusSelection || State.BonusRewardGranted || BonusWonReward is not { } reward) return;
        State.BonusGrantId = OrNewGrantId(State.BonusGrantId);
        if (PayOut(reward, State.BonusGrantId, isBonus: true)) SendPickPaid(reward, isBonus: true, isAutoClaim);
    }

    /// <summary>The pick and its grant id are saved first, so the next start repeats a payment that didn't return.</summary>
    /// <returns>Whether the player has the reward now.</returns>
    bool PayOut(Reward reward, string grantId, bool isBonus)
    {
        Save();
        var transaction = EconomyTransaction.For(EconomySources.Event(FeatureKey), isBonus ? PaymentMethod.Ad : PaymentMethod.Free)
            .WithSourceId(isBonus ? 1 : 0).WithLiveOps(FeatureKey, EventId).WithGrant(grantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);

        // Timed rewards start when the results popup hands them over.
        GrantResult result;
        using (TimedRewards.DeferActivation()) result = EconomyService.Instance.Grant([reward], transaction);
        if (isBonus) State.BonusRewardGranted = true;
        else State.RewardGranted = true;
        Save();
        return result.Applied || result.AppliedReason is ChangeReasons.Duplicate or ChangeReasons.Owned;
    }
}
