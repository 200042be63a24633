using Core.Economy;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;
using Engine.Maths;

namespace Core.LiveOps.DailyReward;

/// <summary>The second pick among the cards that are left, which a video buys.</summary>
public sealed partial class DailyRewardEventService
{
    public const string AdPlacement = "daily_reward_bonus_pick";

    bool m_bonusAdPending;

    public static bool IsPayer => IAPService.Instance.HasEverPurchased;

    public bool IsBonusBoard => HasSelection && (State.BonusPickUnlocked || State.RewardRevealed);
    public bool HasBonusPick => State.HasEvent && State.BonusPickUnlocked;
    public bool HasBonusSelection => State.HasEvent && State.HasBonusSelection;
    public int BonusSelectedCardIndex => HasBonusPick ? State.BonusSelectedCardIndex : -1;
    public Reward? BonusWonReward => HasBonusPick ? Pool.RewardAt(State.BonusWonRewardIndex) : null;
    public bool IsBonusPickPending => HasBonusPick && !HasBonusSelection && !HasLapsed;
    public bool CanSelectBonusCard => IsBonusPickPending && State.BonusWonRewardIndex >= 0;

    /// <summary>May run a script, so don't call it every frame.</summary>
    public bool IsAdPickAvailable => RunOffersAdPick() && AppLovinMaxService.Instance.RewardedEnabled;

    /// <summary>The first reward was shown, and the video can still be watched.</summary>
    public bool IsBonusOfferOpen => IsFirstRevealDone && State.BonusOfferKept && !HasBonusPick && RunOffersAdPick() && !HasLapsed;

    /// <summary>The first reward is yet to be shown, and a bonus pick could follow it.</summary>
    public bool OffersSecondRound => HasSelection && IsFirstRewardOwed && !HasBonusPick && RunOffersAdPick() && HasLeftoverRewards;

    public bool IsSecondChanceAvailable => IsBonusOfferOpen || IsBonusPickPending;
    public bool HasRoundAhead => IsSecondChanceAvailable || OffersSecondRound;

    public bool CanUnlockBonusPick =>
        HasSelection && State.RewardGranted && !HasBonusPick && !HasLapsed && (!State.RewardRevealed || IsBonusOfferOpen)
        && HasLeftoverRewards;

    bool HasLeftoverRewards
    {
        get
        {
            for (int card = 0; card < State.CardRewardIndices.Count; card++)
            {
                if (IsLeftover(card)) return true;
            }

            return false;
        }
    }

    public void MarkBonusOfferShown()
    {
        if (!State.HasEvent || State.BonusOfferShown) return;
        State.BonusOfferShown = true;
        Save();
    }

    /// <returns>The id of the attempt to watch a video; null if that could buy nothing.</returns>
    public string? BeginPlayAgain()
    {
        if (!IsFeatureEnabled || !CanUnlockBonusPick) return null;
        string id = State.PendingAdAttemptId = NewId();
        m_bonusAdPending = true;
        Save();
        SendPlayAgainClicked(id);
        return id;
    }

    public void CancelPlayAgain(string? adAttemptId)
    {
        m_bonusAdPending = false;
        if (!State.HasEvent || State.PendingAdAttemptId != adAttemptId) return;
        State.PendingAdAttemptId = null;
        Save();
    }

    /// <returns>Whether the watched video bought the bonus pick.</returns>
    public bool CreditPlayAgain(string? adAttemptId)
    {
        m_bonusAdPending = false;
        if (!State.HasEvent) return false;
        string? id = string.IsNullOrEmpty(adAttemptId) ? State.PendingAdAttemptId : adAttemptId;
        State.PendingAdAttemptId = null;
        if (!CanUnlockBonusPick)
        {
            if (!string.IsNullOrEmpty(id)) State.UnusedAdCredits.Add(id);
            Save();
            return Refuse("the Play again credit could buy no bonus pick.");
        }

        var candidates = GetLeftoverRewardIndices();
        int weighted = Pool.PickWeightedIndex(candidates);
        State.BonusWonRewardIndex = weighted >= 0 ? weighted : candidates[Rng.Shared.Below(candidates.Count)];
        (State.BonusPickUnlocked, State.BonusGrantId, State.BonusAdAttemptId) = (true, GrantIds.New(), id);
        Save();
        SendBonusUnlocked(isWeighted: weighted >= 0);
        RaiseChanged();
        return true;
    }

    /// <returns>Whether the pick was taken and paid.</returns>
    public bool SelectBonusCard(int cardIndex)
    {
        if (!IsFeatureEnabled || !CanSelectBonusCard) return false;
        if (cardIndex < 0 || cardIndex >= CardCount || cardIndex == SelectedCardIndex)
            return Refuse($"card {cardIndex} is not on the bonus board.");

        using var step = GlobalSave.BeginStep();
        State.BonusSelectedCardIndex = cardIndex;
        State.BonusCardRewardIndices =
            DailyRewardPool.LayOut(cardIndex, State.BonusWonRewardIndex, GetLeftoverRewardIndices(), emptyCard: SelectedCardIndex);
        GrantBonusReward(isAutoClaim: false);
        RaiseChanged();
        return true;
    }

    static bool DecideAdPickEligibility() => DailyRewardAdPickFeature.Enabled && !IsPayer;

    bool RunOffersAdPick()
    {
        if (!State.HasEvent) return false;
        if (State.AdPickEligible == null && (State.AdPickEligible = DecideAdPickEligibility()) != null) Save();
        return State.AdPickEligible == true;
    }

    bool IsLeftover(int card) => card != SelectedCardIndex && Pool.HasReward(State.CardRewardIndices[card]);

    List<int> GetLeftoverRewardIndices() => [.. State.CardRewardIndices.Where((_, card) => IsLeftover(card))];
}
