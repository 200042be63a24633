using Core.Analytics.Offers;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Opens an offer by itself. Only two do so on one visit to the menu, however many are due; the others wait for the next visit.
/// </summary>
public abstract class OfferAutoShowSequence<T> : AutoShowSequence<T> where T : Service<T>, ILiveOpsFeature
{
    protected sealed override bool MayOpen => OfferAutoShows.AreLeft;

    public sealed override string? FindRefusal() =>
        base.FindRefusal() ?? (MayOpen ? null : "enough offers have opened by themselves on this visit to the menu");

    protected sealed override void OnOpened() => OfferAutoShows.Count();
}

/// <summary>Counts the offers that have opened by themselves on this visit to the menu.</summary>
static class OfferAutoShows
{
    const int MostOnOneVisit = 2;

    static int s_visit, s_count;

    static OfferAutoShows() => FreshStart.Add(static () => (s_visit, s_count) = (0, 0));

    public static bool AreLeft => s_visit != OfferMenuVisits.VisitIndex || s_count < MostOnOneVisit;

    public static void Count()
    {
        if (s_visit != OfferMenuVisits.VisitIndex) s_count = 0;
        (s_visit, s_count) = (OfferMenuVisits.VisitIndex, s_count + 1);
    }
}
