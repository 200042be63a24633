using Core.Analytics;
using Core.Analytics.Offers;

namespace Core.LiveOps;

/// <summary>Reports one view of an offer. Its closing names the offer that was opened, even if that is gone by then.</summary>
public sealed class OfferViewReport
{
    public const string Intro = "intro", Main = "main", Results = "results";

    (OfferContext Context, string ViewType)? m_open;

    public bool IsOpen => m_open != null;

    /// <summary>An offer of one card was seen in its popup.</summary>
    public static void Shown(OfferContext context, OpenCause cause, OfferCustomParams? custom) =>
        OfferAnalytics.SendShown(context, "popup", OfferTriggers.Of(cause), null, optionsCount: 1, custom);

    /// <summary>Every view but the results also counts as a showing of the offer.</summary>
    public void Opened(OfferContext context, string viewType, OpenCause cause, OfferCustomParams? custom = null)
    {
        if (IsOpen) return;
        Opened(context, viewType, custom);
        if (viewType != Results) Shown(context, cause, custom);
    }

    /// <summary>For an offer that reports its showings itself.</summary>
    public void Opened(OfferContext context, string viewType, OfferCustomParams? custom)
    {
        if (IsOpen) return;
        m_open = (context, viewType);
        OfferAnalytics.SendViewOpen(context, viewType, custom);
    }

    public void Closed(OfferCustomParams? custom = null)
    {
        if (m_open is not var (context, viewType)) return;
        m_open = null;
        OfferAnalytics.SendViewClose(context, viewType, custom);
    }
}
