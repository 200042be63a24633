using Core.Analytics.Offers;

namespace Core.LiveOps;

/// <summary>An offer's button, which reports the offer as shown for as long as it runs in the menu.</summary>
public abstract class OfferMenuButton<T> : LiveOpsMenuButton<T> where T : Service<T>, ILiveOpsFeature
{
    const string Placement = "main_menu";

    (OfferContext Context, long StartMs)? m_reported;

    /// <summary>Of the running round; asked only when it is reported.</summary>
    protected abstract OfferContext AnalyticsContext { get; }

    protected abstract long StartMs { get; }

    public override void OnDisable()
    {
        base.OnDisable();
        EndReport();
    }

    protected override void OnRefreshed()
    {
        bool isRunning = Face == MenuButtonFace.Active;
        if (isRunning && m_reported?.StartMs == StartMs) return;
        EndReport();
        if (!isRunning) return;
        m_reported = (AnalyticsContext, StartMs);
        OfferShownTracker.Report(true, m_reported.Value.Context, Placement, OfferMenuVisits.TriggerFor(StartMs), null,
            optionsCount: 1);
    }

    void EndReport()
    {
        if (m_reported is { } reported) OfferShownTracker.Hide(reported.Context.Type, Placement);
        m_reported = null;
    }
}
