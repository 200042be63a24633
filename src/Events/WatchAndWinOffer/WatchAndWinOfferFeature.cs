/// <summary>The offer that is paid with ads.</summary>
public static class WatchAndWinOfferFeature
{
    public static bool Enabled => Config.Get("ab_watchandwinoffer_enabled", false);

    /// <summary>A purchase doesn't end it.</summary>
    public static bool IsForBuyers => Config.Get("watch_and_win_offer_for_buyers", false);
}
