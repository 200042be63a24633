/// <summary>The ad after a level comes before its celebration.</summary>
public static class InterstitialBeforeWellDoneFeature
{
    public static bool Enabled => Config.Get("ab_interstitial_beforewelldone_enabled", false);
}
