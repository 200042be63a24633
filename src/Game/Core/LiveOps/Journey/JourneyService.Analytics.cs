/*
 * Sends the journey's analytics: its start and completion, the rungs reached and paid, and the
 * opening and closing of the screen and of the results. Start and completion go out once for each
 * content version, because each compares a version kept in the saved state with the current one. A
 * level change calls EnsureStartSent before ReportReachedRungs, so the start precedes the steps.
 */
using Core.Analytics;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.Journey;

/// <summary>What the journey reports.</summary>
public sealed partial class JourneyService
{
    const string LiveOpsName = "journey", StepType = "step";

    readonly LiveOpsViewReport m_screenReport = new("main"), m_resultsReport = new("results");

    string? m_resultsMetaId;

    public string LiveOpsId => $"journey_v{ContentVersion}";

    LiveOpsContext Context => new(LiveOpsName, LiveOpsId);

    /// <summary>Reports the start, once for each content version.</summary>
    public void EnsureStartSent()
    {
        // While the journey is locked the mark stays untouched, so a later call can still send the
        // start. Once unlocked, the mark is saved before sending: a crash in between loses the
        // event instead of repeating it.
        if (!IsUnlocked || State.StartSentContentVersion == ContentVersion) return;
        State.StartSentContentVersion = ContentVersion;
        m_saved.Save();
        var parameters = LiveOpsParams.Create().Add("content_version", ContentVersion).Add("milestone_count", MilestoneCount)
            .AddNullable("ladder_top_level", MilestoneCount > 0 ? LadderTopLevel : null).Add("player_level", PlayerLevel);
        LiveOpsAnalytics.Start(Context, parameters);
        LiveOpsAnalytics.Joined(Context, "auto", parameters);
    }

    public void NotifyScreenOpened(OpenCause openCause)
    {
        if (HasLadder) m_screenReport.Opened(Context, openCause, HasPresentablePendingClaims, ScreenParameters());
    }

    public void NotifyScreenClosed(bool animationFinished) => m_screenReport.Closed(animationFinished, ScreenParameters());

    public void NotifyResultsOpened(string metaId)
    {
        if (!HasLadder) return;
        m_resultsMetaId = metaId;
        m_resultsReport.Opened(Context, OpenCause.Auto, hasAnimation: true, ResultsParameters());
    }

    public void NotifyResultsClosed() => m_resultsReport.Closed(animationFinished: true, ResultsParameters());

    static LiveOpsParams KindOf(MilestoneData rung) => LiveOpsParams.Create().Add("kind", rung.IsMeta ? "meta" : "regular");

    LiveOpsParams ResultsParameters() => LiveOpsParams.Create().Add("meta_id", m_resultsMetaId);

    LiveOpsParams ScreenParameters() => LiveOpsParams.Create().Add("claimed_count", ClaimedCount)
        .Add("claimable_count", ClaimableCount).Add("frontier_index", Ladder.SourceIndexOf(FrontierIndex()));

    void ReportReachedRungs(int oldLevel, int newLevel)
    {
        // Skips rungs that were already paid when a level is regained. Paid through 10, fallen to
        // 5 and now rising to 8, this gives max(5, min(10, 8)) = 8, so nothing is reported again.
        int above = Math.Max(oldLevel, Math.Min(State.AnimatedThroughLevel, newLevel));
        List<MilestoneData> reached =
            [.. Milestones.Where(rung => rung.Id.Length > 0 && rung.UnlockLevel > above && rung.UnlockLevel <= newLevel)];
        // The ids are saved as soon as the rungs are reached. TryClaim mints with TryAdd, so it
        // later pays under the same id.
        MintGrantIds(reached);
        foreach (var rung in reached)
        {
            LiveOpsAnalytics.StepReached(
                Context, rung.Id, Ladder.SourceIndexOf(rung), StepType, rung.UnlockLevel, KindOf(rung).Add("meta_id", rung.MetaId));
        }
    }

    void ReportCompletedRung(MilestoneData rung, string grantId, bool isAutoClaim) => LiveOpsAnalytics.StepCompleted(
        Context, rung.Id, Ladder.SourceIndexOf(rung), StepType, isAutoClaim, rung.IsMeta ? null : rung.Rewards, grantId,
        KindOf(rung).Add("item_id", rung.MetaId).Add("unlock_level", rung.UnlockLevel));

    void MaybeSendCompleted()
    {
        // AnimatedThroughLevel is capped by the player's level, so this waits until the top rung
        // is both reached and paid.
        if (MilestoneCount == 0 || AnimatedThroughLevel < LadderTopLevel) return;
        if (State.CompletedSentContentVersion == ContentVersion) return;
        State.CompletedSentContentVersion = ContentVersion;
        m_saved.Save();
        LiveOpsAnalytics.Completed(
            Context, timeFinished: false, "completed", userRank: null, userScore: null, Ladder.SourceIndexOf(MilestoneCount - 1),
            rewardsGrantedHere: null, rewardPending: false, grantId: null,
            LiveOpsParams.Create().Add("content_version", ContentVersion).Add("player_level", PlayerLevel));
    }
}
