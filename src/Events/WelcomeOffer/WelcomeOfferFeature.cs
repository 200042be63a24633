/// <summary>The offer for new players.</summary>
public static class WelcomeOfferFeature
{
    public static bool Enabled => Config.Get("welcome_offer_enabled", true);
}
