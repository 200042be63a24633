using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;

namespace Core.LiveOps.DartNight;

/// <summary>The analytics events of a night and its screens.</summary>
sealed class DartNightReports(DartNightService darts)
{
    public const string RankRewardStepId = "rank_reward";

    readonly LiveOpsViewReport m_intro = new("intro"), m_main = new("main"), m_results = new("results");

    DartNightState State => darts.State;

    LiveOpsContext Context => new(darts.FeatureKey, State.EventId, LobbyId: State.EventId);

    LiveOpsParams FirstEventParams => LiveOpsParams.Create().Add("is_first_event", darts.IsFirstEvent);

    public void IntroOpened(OpenCause cause)
    {
        if (darts.HasEvent) m_intro.Opened(Context, cause, hasAnimation: false, FirstEventParams);
    }

    public void IntroJoined() => m_intro.Joined(FirstEventParams);

    public void IntroClosed() => m_intro.Closed(animationFinished: true, FirstEventParams);

    public void ScreenOpened(OpenCause cause)
    {
        if (!darts.HasEvent) return;
        int claimable = darts.GetClaimableSteps().Count;
        m_main.Opened(Context, cause, hasAnimation: claimable > 0, LiveOpsParams.Create()
            .Add("score", State.PlayerScore).Add("rank", darts.GetPlayerRank()).Add("streak", State.StreakWins)
            .Add("claimable_count", claimable).Add("ended", darts.IsEnded));
    }

    public void ScreenClosed(bool animationFinished) => m_main.Closed(animationFinished);

    public void ResultsOpened(string? kind)
    {
        if (darts.HasEvent)
            m_results.Opened(Context, OpenCause.Auto, hasAnimation: true, LiveOpsParams.Create().Add("kind", kind));
    }

    public void ResultsClosed() => m_results.Closed(animationFinished: true, m_results.Opening);

    public void Started(bool migrated) => LiveOpsAnalytics.Start(Context, LiveOpsParams.Create()
        .Add("bot_count", State.Bots.Count).Add("step_count", darts.Track.StepCount).Add("is_first_event", darts.IsFirstEvent)
        .Add("duration_ms", State.EndMs - State.StartMs).AddIfTrue("migrated", migrated));

    public void Joined(string joinMethod) => LiveOpsAnalytics.Joined(Context, joinMethod);

    /// <param name="before">The score before these darts.</param>
    public void Scored(int before, long delta, int? winLevel, EconomyTransaction transaction)
    {
        int score = State.PlayerScore;
        string? gameGuid = transaction.GameGuid ?? (transaction.AutoGameGuid ? CurrentAttempt.Id : null);
        LiveOpsAnalytics.Progress(Context, score, score - before, gameGuid, LiveOpsParams.Create()
            .Add("streak", State.StreakWins).AddNullable("multiplier", winLevel != null ? delta : null)
            .AddNullable("completed_level", winLevel).Add("rank", darts.GetPlayerRank()));
        foreach (var step in darts.Track.Steps.Where(step => before < step.TargetProgress && step.TargetProgress <= score))
        {
            if (!darts.IsStepClaimed(step.Index))
                LiveOpsAnalytics.StepReached(Context, StepId(step.Index), step.Index, "step", step.TargetProgress);
        }
    }

    public void StepClaimed(int index, IReadOnlyList<Reward> rewards, string grantId) =>
        LiveOpsAnalytics.StepCompleted(Context, StepId(index), index, "step", isAutoClaim: false, rewards, grantId);

    public void RankPaid(IReadOnlyList<Reward> rewards) =>
        LiveOpsAnalytics.StepCompleted(Context, RankRewardStepId, null, "final", isAutoClaim: false, rewards,
            State.RankRewardGrantId, LiveOpsParams.Create().Add("rank", State.FinalRank));

    public void Completed()
    {
        int score = State.PlayerScore;
        int? lastStep = darts.Track.Steps.Where(step => step.TargetProgress <= score).Max(static step => (int?)step.Index);
        string outcome = !State.Joined ? "expired" : State.FinalRank == 1 ? "won" : "completed";
        LiveOpsAnalytics.Completed(Context, timeFinished: true, outcome, State.Joined ? State.FinalRank : null, score, lastStep,
            rewardsGrantedHere: null, rewardPending: State.RankRewardGrantId != null, State.RankRewardGrantId,
            LiveOpsParams.Create()
                .Add("claimed_steps", State.ClaimedSteps.Count).Add("bot_count", State.Bots.Count)
                .Add("is_first_event", darts.IsFirstEvent));
    }

    static string StepId(int index) => $"step_{index}";
}
