using Core.Analytics.Offers;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Counts the screens that events and offers have opened by themselves on this visit to the menu, which lasts until the next
/// level. Prizes come on top.
/// </summary>
static class AutoShows
{
    /// <summary>After so many, whatever may wait is left for the next visit.</summary>
    public const int Enough = 3;

    static int s_visit, s_count, s_offerVisit;

    static AutoShows() => FreshStart.Add(static () => (s_visit, s_count, s_offerVisit) = (0, 0, 0));

    public static int Count => s_visit == OfferMenuVisits.VisitIndex ? s_count : 0;

    /// <summary>An offer was among them.</summary>
    public static bool HasOffer => s_offerVisit == OfferMenuVisits.VisitIndex;

    public static void AddOffer() => s_offerVisit = OfferMenuVisits.VisitIndex;

    public static void Add() => (s_visit, s_count) = (OfferMenuVisits.VisitIndex, Count + 1);
}
