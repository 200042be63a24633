using System.Text.Json;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.DailyReward;

/// <summary>The completion report of a run. For a run that is cleared early it is saved until its window has ended.</summary>
public sealed partial class DailyRewardEventService
{
    public const string PendingCompletedKey = "daily_reward_pending_completed";

    /// <summary>Every tick looks at the parked run, so it is parsed only when its text has changed.</summary>
    (string? Json, DailyRewardEventState? Run) m_parked;

    static DailyRewardEventState? ReadParked(string json)
    {
        try { return LiveOpsJson.Read<DailyRewardEventState>(json); }
        catch (JsonException exception)
        {
            Log.Warning($"{LogTag} Dropping an unreadable parked completion: {exception.Message}");
            return null;
        }
    }

    static void StoreParked(string json)
    {
        Config.Set(PendingCompletedKey, json);
        GlobalSave.SaveToDisk();
    }

    static string BonusStateOf(DailyRewardEventState run) =>
        run.BonusRewardGranted ? "taken"
        : run.HasBonusSelection ? "pending"
        : run.BonusPickUnlocked ? "lapsed"
        : run.BonusOfferShown ? "not_taken"
        : "not_offered";

    void SendCompleted(bool timeFinished, bool debug = false)
    {
        if (!State.HasEvent || State.CompletedSent == true) return;
        State.CompletedSent = true;
        Save();
        SendCompletedFor(State, timeFinished, debug);
    }

    void ParkCompletion(DailyRewardEventState run)
    {
        FlushPendingCompletion(force: true);
        StoreParked(LiveOpsJson.Write(run));
    }

    void FlushPendingCompletion(bool debug = false, bool force = false)
    {
        string? json = Config.Get(PendingCompletedKey, "");
        if (string.IsNullOrEmpty(json)) return;
        if (json != m_parked.Json) m_parked = (json, ReadParked(json));
        var run = m_parked.Run is { HasEvent: true } ? m_parked.Run : null;
        if (NowMs < run?.EndMs && !force && !debug) return;
        StoreParked("");
        if (run != null) SendCompletedFor(run, timeFinished: NowMs >= run.EndMs && !debug, debug);
    }

    void SendCompletedFor(DailyRewardEventState run, bool timeFinished, bool debug)
    {
        var credits = run.UnusedAdCredits.Select(static id => new { ad_attempt_id = id, reason = "run_closed" });
        var bag = LiveOpsParams.Create()
            .Add("selected_card", run.SelectedCardIndex).Add("reward_index", run.WonRewardIndex).Add("expired", timeFinished)
            .Add("picks_made", PicksMade(run)).Add("bonus_state", BonusStateOf(run))
            .AddNullable("bonus_selected_card", run.HasBonusSelection ? run.BonusSelectedCardIndex : null)
            .AddNullable(
                "bonus_reward_index", run.BonusPickUnlocked && run.BonusWonRewardIndex >= 0 ? run.BonusWonRewardIndex : null)
            .Add("unused_ad_credits_json", JsonSerializer.Serialize(credits)).Add("debug", debug);
        LiveOpsAnalytics.Completed(new LiveOpsContext(FeatureKey, run.EventId), timeFinished,
            run.HasSelection ? "completed" : "expired", userRank: null, userScore: null,
            lastStep: run.BonusRewardGranted ? 1 : run.RewardGranted ? 0 : null, rewardsGrantedHere: null,
            rewardPending: run.HasBonusSelection && !run.BonusRewardGranted, grantId: null, bag);
    }
}
