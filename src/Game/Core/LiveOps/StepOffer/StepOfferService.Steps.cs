/*
 * Answers questions about the ladder and keeps the grant ids of its steps. Almost everything
 * derives from GetEffectiveProgress, the number of claimed steps: lower indexes are claimed, the
 * equal one is current and higher ones are locked. Queries with an index outside the ladder return
 * a fallback instead of throwing. MintCurrentGrantId and SetStepGrantId change the state but don't
 * save it, which is left to their callers.
 */
using Core.Economy;
using Core.Shop.Data;

namespace Core.LiveOps.StepOffer;

/// <summary>Queries about the steps, which are counted from 0.</summary>
public sealed partial class StepOfferService
{
    /// <summary>
    /// Clamped because a saved number may not fit the ladder: progress 9 on a ladder of 6 counts as
    /// 6.
    /// </summary>
    public int GetEffectiveProgress() => State.HasEvent ? Math.Clamp(State.Progress, 0, StepCount) : 0;

    /// <summary>-1 when all are claimed.</summary>
    public int GetCurrentStepIndex() => GetEffectiveProgress() is var progress && progress < StepCount ? progress : -1;

    public bool IsStepClaimed(int index) => index >= 0 && index < GetEffectiveProgress();

    /// <summary>
    /// An empty ladder doesn't count as finished, though it has no current step either.
    /// </summary>
    public bool AreAllStepsClaimed() => StepCount > 0 && GetEffectiveProgress() >= StepCount;

    public StepOfferEntryState GetEntryState(int index) => IsStepClaimed(index) ? StepOfferEntryState.Claimed
        : index == GetCurrentStepIndex() ? StepOfferEntryState.Active : StepOfferEntryState.Locked;

    public StepOfferRewardKind GetStepKind(int index) => StepAt(index)?.Kind ?? StepOfferRewardKind.Free;

    public IReadOnlyList<ShopReward> GetStepRewards(int index)
    {
        if (StepAt(index) is { } step) return step.Rewards;
        Log.Warning($"{LogTag} invalid step index {index}");
        return [];
    }

    public string GetStepProductId(int index) => StepAt(index)?.ProductId ?? "";

    /// <summary>
    /// The first seller wins, which is why the validator rejects a ladder that sells a product
    /// twice. -1 if no step sells it.
    /// </summary>
    public int FindStepIndexByProductId(string? productId) => Steps.ToList().FindIndex(step => step.Sells(productId));

    public float GetStepFallbackPriceUSD(int index) =>
        StepOfferConfig.FindStepManifestEntry(GetStepProductId(index))?.PriceUSD ?? 0;

    /// <summary>
    /// Walks back from the last claimed step. Steps[i] stays in range because the progress never
    /// exceeds StepCount.
    /// </summary>
    public bool HasPurchasedAnIAPStep()
    {
        for (int i = GetEffectiveProgress() - 1; i >= 0; i--)
        {
            if (Steps[i].Kind == StepOfferRewardKind.IAP) return true;
        }

        return false;
    }

    public bool HasUnclaimedExpiredFreeSteps() => IsEnded && ClaimableFreeTailCount() > 0;

    /// <summary>
    /// Claiming such a step moves the ladder on without paying its rewards or reporting a claim.
    /// </summary>
    public bool IsStepPreGranted(int index) => State.PreGrantedSteps.Contains(index);

    /// <summary>
    /// The list may be shorter than the ladder, so a step without an entry gives null.
    /// </summary>
    public string? GetStepGrantId(int index) => State.StepGrantIds.ElementAtOrDefault(index);

    StepOfferStepSnapshot? StepAt(int index) => index >= 0 && index < StepCount ? Steps[index] : null;

    /// <summary>The free steps with rewards between the player and the next step that costs something.</summary>
    int ClaimableFreeTailCount()
    {
        int count = 0;
        // Starts at the current step and stops at the first that isn't free, or at the end. Free
        // with rewards, Free without, Free with rewards, IAP gives 2.
        for (int i = GetEffectiveProgress(); State.HasEvent && StepAt(i) is { Kind: StepOfferRewardKind.Free } step; i++)
        {
            if (step.Rewards.Count > 0) count++;
        }

        return count;
    }

    /// <returns>False if the current step has a grant id already, or there is no such step.</returns>
    bool MintCurrentGrantId()
    {
        // The id is fixed before the claim so that a second attempt at the same step carries the
        // same one, and the economy can answer it as a duplicate.
        int index = GetCurrentStepIndex();
        if (index < 0 || !string.IsNullOrEmpty(GetStepGrantId(index))) return false;
        SetStepGrantId(index, GrantIds.New());
        return true;
    }

    /// <summary>
    /// Pads the list with nulls up to the index: setting index 3 on an empty list adds four entries
    /// and then fills the last.
    /// </summary>
    void SetStepGrantId(int index, string? grantId)
    {
        while (State.StepGrantIds.Count <= index) State.StepGrantIds.Add(null);
        State.StepGrantIds[index] = grantId;
    }
}
