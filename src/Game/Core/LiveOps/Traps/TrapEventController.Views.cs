using Core.Analytics;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.Traps;

/// <summary>What is reported of the screens. A close repeats the parameters of its opening.</summary>
public abstract partial class TrapEventController<TSelf, TState>
{
    readonly LiveOpsViewReport m_intro = new("intro"), m_matchmaking = new("intro");
    readonly LiveOpsViewReport m_screen = new("main"), m_results = new("results");
    LiveOpsParams? m_introParams, m_screenParams, m_resultsParams;

    /// <summary>Names the run, if there has been one.</summary>
    protected abstract LiveOpsContext AnalyticsContext { get; }

    protected abstract LiveOpsContext WindowContext { get; }

    /// <summary>The screen has hops or a fall to play.</summary>
    protected abstract bool ScreenWillAnimate { get; }

    public void NotifyStartPopupOpened(OpenCause cause) =>
        m_intro.Opened(WindowContext, cause, hasAnimation: false, m_introParams = StartPopupParams());

    public void NotifyStartPopupJoinClicked() => m_intro.Joined(m_introParams);

    public void NotifyStartPopupCloseClicked() => m_intro.Closed(true, m_introParams);

    public void NotifyMatchmakingOpened() =>
        m_matchmaking.Opened(AnalyticsContext, OpenCause.Auto, hasAnimation: true, MatchmakingParams());

    public void NotifyMatchmakingClosed(bool animationFinished) => m_matchmaking.Closed(animationFinished, MatchmakingParams());

    public void NotifyScreenOpened(OpenCause cause) =>
        m_screen.Opened(AnalyticsContext, cause, ScreenWillAnimate, m_screenParams = ScreenParams());

    public void NotifyScreenClosed(bool animationFinished) => m_screen.Closed(animationFinished, m_screenParams);

    public void NotifyResultsOpened() => m_results.Opened(AnalyticsContext, OpenCause.Auto, hasAnimation: true,
        m_resultsParams = new LiveOpsParams().Add("reward", RewardAmount).Add("winners", WinnersCount));

    public void NotifyResultsClosed() => m_results.Closed(true, m_resultsParams);

    protected abstract LiveOpsParams StartPopupParams();

    protected abstract LiveOpsParams ScreenParams();

    protected void SendRunEnded(string outcome, LiveOpsParams parameters) =>
        LiveOpsAnalytics.RunEnded(AnalyticsContext, outcome, CurrentProgress, null, CurrentProgress, parameters);

    static LiveOpsParams MatchmakingParams() => new LiveOpsParams().Add("screen", "matchmaking");
}
