/*
 * Reports a night to analytics: the opening and closing of its intro, main and results screens,
 * score progress, and the final outcome. The openings call Tick before they look at the event, and
 * send nothing without one. ReportProgress and ReportCompleted read the current score, rank and
 * grant ids, so they must run after those are updated.
 */
using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;

namespace Core.LiveOps.DartNight;

/// <summary>The analytics events of a night and its screens.</summary>
public sealed partial class DartNightService
{
    readonly LiveOpsViewReport m_intro = new("intro"), m_main = new("main"), m_results = new("results");

    string? m_resultsKind;

    /// <summary>
    /// The event id also serves as the lobby id.
    /// </summary>
    LiveOpsContext Context => new(FeatureKey, EventId, LobbyId: EventId);

    LiveOpsParams FirstEventParams => LiveOpsParams.Create().Add("is_first_event", IsFirstEvent);

    LiveOpsParams StartParams => LiveOpsParams.Create().Add("bot_count", State.Bots.Count).Add("step_count", Track.StepCount)
        .Add("is_first_event", IsFirstEvent).Add("duration_ms", State.EndMs - State.StartMs);

    public void NotifyStartPopupOpened(OpenCause cause)
    {
        Tick();
        if (HasEvent) m_intro.Opened(Context, cause, hasAnimation: false, FirstEventParams);
    }

    public void NotifyStartPopupJoinClicked() => m_intro.Joined(FirstEventParams);

    public void NotifyStartPopupCloseClicked() => m_intro.Closed(animationFinished: true, FirstEventParams);

    public void NotifyScreenOpened(OpenCause cause)
    {
        Tick();
        if (!HasEvent) return;
        // Read once for both uses below: the count itself, and whether the screen has an animation
        // to play.
        int claimable = GetClaimableSteps().Count;
        m_main.Opened(Context, cause, hasAnimation: claimable > 0, LiveOpsParams.Create()
            .Add("score", PlayerScore).Add("rank", GetPlayerRank()).Add("streak", StreakWins)
            .Add("claimable_count", claimable).Add("ended", IsEnded));
    }

    public void NotifyScreenClosed(bool animationFinished) => m_main.Closed(animationFinished);

    public void NotifyResultsOpened(string? kind)
    {
        // Remembered because closing is reported without a kind of its own.
        m_resultsKind = kind;
        if (HasEvent) m_results.Opened(Context, OpenCause.Auto, hasAnimation: true, LiveOpsParams.Create().Add("kind", kind));
    }

    public void NotifyResultsClosed() =>
        m_results.Closed(animationFinished: true, LiveOpsParams.Create().Add("kind", m_resultsKind));

    /// <summary>
    /// Expects PlayerScore to hold the new score already, with before as the old one. The delta is
    /// sent as the multiplier, and only when a level win brought it.
    /// </summary>
    void ReportProgress(int before, long delta, int? winLevel, EconomyTransaction transaction)
    {
        // The transaction's own game id goes first; the current attempt's is used only if the
        // transaction asks for it.
        string? gameGuid = transaction.GameGuid ?? (transaction.AutoGameGuid ? CurrentAttempt.Id : null);
        LiveOpsAnalytics.Progress(Context, PlayerScore, PlayerScore - before, gameGuid, LiveOpsParams.Create()
            .Add("streak", StreakWins).AddNullable("multiplier", winLevel != null ? delta : null)
            .AddNullable("completed_level", winLevel).Add("rank", GetPlayerRank()));
        // Picks the steps crossed by this gain, excluding the old score and including the new.
        // From 10 to 20, a step at 20 is reported and one at 10 is not, so no step repeats on the
        // next gain.
        foreach (var step in Track.Steps.Where(step => before < step.TargetProgress && step.TargetProgress <= PlayerScore))
        {
            if (!IsStepClaimed(step.Index))
                LiveOpsAnalytics.StepReached(Context, StepId(step.Index), step.Index, "step", step.TargetProgress);
        }
    }

    void ReportCompleted()
    {
        // The cast to a nullable int makes Max return null when no step was reached, where a plain
        // int would throw.
        int? lastStep = Track.Steps.Where(step => step.TargetProgress <= PlayerScore).Max(static step => (int?)step.Index);
        // Not having joined outweighs any rank, and the rank is then reported as null.
        string outcome = !Joined ? "expired" : State.FinalRank == 1 ? "won" : "completed";
        // The rank reward counts as pending if its grant id exists, so ids must be minted before
        // this call.
        LiveOpsAnalytics.Completed(Context, timeFinished: true, outcome, Joined ? State.FinalRank : null, PlayerScore, lastStep,
            rewardsGrantedHere: null, rewardPending: State.RankRewardGrantId != null, State.RankRewardGrantId,
            LiveOpsParams.Create()
                .Add("claimed_steps", State.ClaimedSteps.Count).Add("bot_count", State.Bots.Count)
                .Add("is_first_event", IsFirstEvent));
    }
}
