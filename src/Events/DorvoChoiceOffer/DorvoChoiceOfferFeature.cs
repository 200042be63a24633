/// <summary>The offer of which the player chooses one of several packages.</summary>
public static class DorvoChoiceOfferFeature
{
    public static bool Enabled => Config.Get("dorvo_choice_offer_enabled", false);
}
