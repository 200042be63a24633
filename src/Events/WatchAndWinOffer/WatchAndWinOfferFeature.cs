/// <summary>The offer that is paid with ads.</summary>
public static class WatchAndWinOfferFeature
{
    public static bool Enabled => Config.Get("ab_watchandwinoffer_enabled", false);
}
