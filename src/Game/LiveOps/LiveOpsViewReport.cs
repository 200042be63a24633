using Core.Analytics;
using Core.Analytics.LiveOps;

namespace Core.LiveOps;

/// <summary>Reports the showings of one of an event's screens: each opening, and at most one way of leaving it.</summary>
/// <param name="viewType">Such as "intro", "main" or "results".</param>
public sealed class LiveOpsViewReport(string viewType, bool isTutorial = false)
{
    (LiveOpsContext Context, string Method, bool HasAnimation, LiveOpsParams? Opening)? m_open;

    /// <summary>What was reported of the opening, for a way of leaving that repeats it.</summary>
    public LiveOpsParams? Opening => m_open?.Opening;

    public void Opened(LiveOpsContext context, OpenCause cause, bool hasAnimation, LiveOpsParams? parameters = null)
    {
        string method = LiveOpsAnalytics.Method(cause);
        m_open = (context, method, hasAnimation, parameters);
        LiveOpsAnalytics.PopupOpen(context, viewType, method, hasAnimation, isTutorial, parameters);
    }

    public void Joined(LiveOpsParams? parameters = null)
    {
        if (m_open is not var (context, method, hasAnimation, _)) return;
        m_open = null;
        LiveOpsAnalytics.PopupJoinClicked(context, viewType, method, hasAnimation, isTutorial, parameters);
    }

    public void Closed(bool animationFinished = true, LiveOpsParams? parameters = null)
    {
        if (m_open is not var (context, method, hasAnimation, _)) return;
        m_open = null;
        LiveOpsAnalytics.PopupCloseClicked(context, viewType, method, hasAnimation, isTutorial, animationFinished, parameters);
    }
}
