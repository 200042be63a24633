namespace Core.Analytics.Offers;

/// <summary>Tracks visits to the main menu, so that analytics can report what triggered an offer there.</summary>
public static class OfferMenuVisits
{
    /// <summary>Counts the menu's showings in this run: once at the start, then after each level.</summary>
    public static int VisitIndex { get; set; }

    /// <summary>UTC; 0 before the first visit.</summary>
    public static long VisitStartedUnixMs { get; set; }

    public static void OnMenuEnabled()
    {
        VisitIndex++;
        VisitStartedUnixMs = TimeUtility.UnixMilliseconds;
    }

    public static string TriggerFor(long instanceStartUnixMs)
    {
        if (instanceStartUnixMs > 0 && VisitStartedUnixMs > 0 && instanceStartUnixMs >= VisitStartedUnixMs) return "schedule";
        return VisitIndex < 2 ? "session_start" : "menu_return";
    }
}
