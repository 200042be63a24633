/// <summary>The offer that grows with the player's progress.</summary>
public static class ProgressOfferFeature
{
    public static bool Enabled => Config.Get("progress_offer_enabled", true);
}
