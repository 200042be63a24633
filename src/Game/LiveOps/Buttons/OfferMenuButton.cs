using Core.Analytics.Offers;

namespace Core.LiveOps;

/// <summary>An offer's button, which reports the offer as shown for as long as it runs in the menu.</summary>
public abstract class OfferMenuButton<T> : LiveOpsMenuButton<T> where T : Service<T>, ILiveOpsOffer
{
    const string Placement = "main_menu";

    (OfferContext Context, long StartMs)? m_reported;

    public override void OnDisable()
    {
        base.OnDisable();
        EndReport();
    }

    protected override void OnRefreshed()
    {
        bool isRunning = Face == MenuButtonFace.Active;
        if (isRunning && m_reported?.StartMs == Feature.StartMs) return;
        EndReport();
        if (!isRunning) return;
        m_reported = (Feature.AnalyticsContext, Feature.StartMs);
        OfferShownTracker.Report(true, m_reported.Value.Context, Placement, OfferMenuVisits.TriggerFor(Feature.StartMs),
            null, optionsCount: 1);
    }

    void EndReport()
    {
        if (m_reported is { } reported) OfferShownTracker.Hide(reported.Context.Type, Placement);
        m_reported = null;
    }
}
