/// <summary>The offer that is bought step by step.</summary>
public static class StepOfferFeature
{
    public static bool Enabled => Config.Get("step_offer_enabled", true);
}
