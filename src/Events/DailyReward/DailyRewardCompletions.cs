using System.Text.Json;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.DailyReward;

/// <summary>The completion report of a run. For a run that is cleared early it is parked until its window has ended.</summary>
sealed class DailyRewardCompletions(string featureKey)
{
    public const string ParkedKey = "daily_reward_pending_completed";

    /// <summary>Every tick looks at the parked run, so it is parsed only when its text has changed.</summary>
    (string? Json, DailyRewardEventState? Run) m_parked;

    public void Send(DailyRewardEventState run, bool timeFinished, bool debug)
    {
        var credits = run.UnusedAdCredits.Select(static id => new { ad_attempt_id = id, reason = "run_closed" });
        var bag = LiveOpsParams.Create()
            .Add("selected_card", run.SelectedCardIndex).Add("reward_index", run.WonRewardIndex).Add("expired", timeFinished)
            .Add("picks_made", run.PickCount).Add("bonus_state", BonusStateOf(run))
            .AddNullable("bonus_selected_card", run.HasBonusSelection ? run.BonusSelectedCardIndex : null)
            .AddNullable(
                "bonus_reward_index", run.BonusPickUnlocked && run.BonusWonRewardIndex >= 0 ? run.BonusWonRewardIndex : null)
            .Add("unused_ad_credits_json", JsonSerializer.Serialize(credits)).Add("debug", debug);
        LiveOpsAnalytics.Completed(new LiveOpsContext(featureKey, run.EventId), timeFinished,
            run.HasSelection ? "completed" : "expired", userRank: null, userScore: null,
            lastStep: run.BonusRewardGranted ? 1 : run.RewardGranted ? 0 : null, rewardsGrantedHere: null,
            rewardPending: run.HasBonusSelection && !run.BonusRewardGranted, grantId: null, bag);
    }

    /// <summary>An earlier run that is still parked is reported now.</summary>
    public void Park(DailyRewardEventState run, long nowMs)
    {
        SendParked(nowMs, isForced: true);
        Store(LenientJson.Write(run));
    }

    /// <summary>Reports the parked run if its window has ended.</summary>
    public void SendParked(long nowMs, bool debug = false, bool isForced = false)
    {
        string? json = Config.Get(ParkedKey, "");
        if (string.IsNullOrEmpty(json)) return;
        if (json != m_parked.Json) m_parked = (json, Read(json));
        var run = m_parked.Run is { HasEvent: true } ? m_parked.Run : null;
        if (nowMs < run?.EndMs && !isForced && !debug) return;
        Store("");
        if (run != null) Send(run, timeFinished: nowMs >= run.EndMs && !debug, debug);
    }

    static DailyRewardEventState? Read(string json)
    {
        try { return LenientJson.Read<DailyRewardEventState>(json); }
        catch (JsonException exception)
        {
            Log.Warning($"{DailyRewardEventService.LogTag} Dropping an unreadable parked completion: {exception.Message}");
            return null;
        }
    }

    static void Store(string json)
    {
        Config.Set(ParkedKey, json);
        GlobalSave.SaveToDisk();
    }

    static string BonusStateOf(DailyRewardEventState run) =>
        run.BonusRewardGranted ? "taken"
        : run.HasBonusSelection ? "pending"
        : run.BonusPickUnlocked ? "lapsed"
        : run.BonusOfferShown ? "not_taken"
        : "not_offered";
}
