/// <summary>The offer of two for one.</summary>
public static class OnePlusOneFeature
{
    public static bool Enabled => Config.Get("one_plus_one_offer_enabled", true);
}
