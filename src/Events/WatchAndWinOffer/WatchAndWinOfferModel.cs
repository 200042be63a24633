using Core.Shop.Data;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The rules of a day and of the bank. They read no clock and save nothing.</summary>
public static class WatchAndWinOfferModel
{
    public static WatchAndWinOfferState Roll(
        string eventId, long startMs, long endMs, IEnumerable<WatchAndWinOfferStepDto?> steps, WatchAndWinOfferState previous,
        int configVersion, long rolledAtMs)
    {
        var day = Rolled(previous);
        day.EventId = eventId;
        day.StartMs = startMs;
        day.EndMs = Math.Max(startMs, endMs);
        day.Steps = WatchAndWinOfferStepDto.CopyLadder(steps);
        day.ConfigVersion = configVersion;
        day.RolledAtMs = rolledAtMs;
        day.RunCount++;
        return day;
    }

    /// <summary>What is left of a state when its day is cleared.</summary>
    public static WatchAndWinOfferState Rolled(WatchAndWinOfferState state) => new()
    {
        RunCount = state.RunCount,
        LifetimeAdsWatched = state.LifetimeAdsWatched,
        BankedSteps = [.. state.BankedSteps],
        PreviousDay = DayOwed(state),
    };

    public static bool IsLive(WatchAndWinOfferState state, long nowMs) => state.HasEvent && !state.Settled && nowMs < state.EndMs;

    public static bool IsEnded(WatchAndWinOfferState state, long nowMs) => state.HasEvent && nowMs >= state.EndMs;

    public static bool CanWatchAd(WatchAndWinOfferState state, long nowMs) => IsLive(state, nowMs) && !state.AllStepsClaimed;

    public static bool CanClear(WatchAndWinOfferState state) => state.HasEvent && state.Settled;

    /// <returns>Whether the day was settled now.</returns>
    public static bool Settle(WatchAndWinOfferState state, long nowMs)
    {
        if (state.Settled || !IsEnded(state, nowMs)) return false;
        state.Settled = true;
        return true;
    }

    /// <returns>The steps that it has reached.</returns>
    public static List<int> RecordAdWatched(WatchAndWinOfferState state)
    {
        if (!state.HasEvent) return [];
        state.AdsWatched++;
        state.LifetimeAdsWatched++;
        List<int> reached =
            [.. Enumerable.Range(0, state.StepCount)
                .Where(i => state.AdsWatched >= state.Steps[i].AdsRequired && !state.IsStepClaimed(i))];
        state.ClaimedSteps.AddRange(reached);
        return reached;
    }

    public static int AdsToNextStep(WatchAndWinOfferState state) =>
        state.NextStepIndex is >= 0 and var next ? Math.Max(0, state.Steps[next].AdsRequired - state.AdsWatched) : 0;

    public static float Progress01(WatchAndWinOfferState state) =>
        state.Steps is [.., { AdsRequired: > 0 } last] ? Math.Clamp((float)state.AdsWatched / last.AdsRequired, 0, 1) : 0;

    public static WatchAndWinOfferBankedStep BankStep(
        WatchAndWinOfferState state, int? stepNumber, IEnumerable<ShopReward?> earned, string grantId, string? adAttemptId)
    {
        var step = new WatchAndWinOfferBankedStep
        {
            EventId = state.EventId,
            StepNumber = stepNumber,
            Rewards = LiveOpsRewardDtos.Copy(earned.Where(static reward => reward is { Amount: not 0 })),
            GrantId = grantId,
            AdAttemptId = adAttemptId,
        };
        state.BankedSteps.Add(step);
        return step;
    }

    public static int BankedCount(WatchAndWinOfferState state, string? eventId) =>
        state.BankedSteps.Count(step => step.EventId == eventId);

    public static List<ShopReward> AllBankedRewards(WatchAndWinOfferState state) =>
        LiveOpsRewardDtos.Copy(state.BankedSteps.SelectMany(static step => step.Rewards));

    public static bool RemoveBankedStep(WatchAndWinOfferState state, string? grantId)
    {
        bool wasBanked = state.BankedSteps.RemoveAll(step => step.GrantId == grantId) > 0;
        if (state.PreviousDay is { } day && BankedCount(state, day.EventId) == 0) state.PreviousDay = null;
        return wasBanked;
    }

    /// <summary>Turns the flat list of rewards of an old save into one banked step.</summary>
    public static bool MigrateLegacyBank(WatchAndWinOfferState state, string grantId)
    {
        bool holdsRewards = state.BankedRewards.Exists(static reward => reward is { Amount: not 0 });
        if (holdsRewards) BankStep(state, stepNumber: null, state.BankedRewards, grantId, adAttemptId: null);
        state.BankedRewards.Clear();
        return holdsRewards;
    }

    static WatchAndWinOfferState? DayOwed(WatchAndWinOfferState state) => new[] { state.HasEvent ? state : null, state.PreviousDay }
        .FirstOrDefault(day => day != null && BankedCount(state, day.EventId) > 0)?.DayOnly();
}
