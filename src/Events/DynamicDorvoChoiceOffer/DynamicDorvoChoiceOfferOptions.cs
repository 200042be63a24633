using Core.LiveOps;
using Core.LiveOps.DynamicDorvoChoiceOffer;

namespace Core.Options;

/// <summary>Steers the themed choice, and shows its skins and what it sells.</summary>
sealed class DynamicDorvoChoiceOfferOptions : DebugOptions
{
    const string ThemedChoice = "Dynamic Dorvo Choice Offer";

    [Option(ThemedChoice, "Simulate skins not downloaded")]
    public bool Dynamic_Dorvo_Choice_Simulate_Skins_Not_Downloaded
    {
        get => DynamicDorvoChoice.DebugSimulateSkinsMissing;
        set => DynamicDorvoChoice.DebugSetSimulateSkinsMissing(value);
    }

    [Option(ThemedChoice, "Status")]
    public string Dynamic_Dorvo_Choice_Status => DynamicDorvoChoice.DebugStatus;

    [Option(ThemedChoice, "Window")]
    public string Dynamic_Dorvo_Choice_Window => DynamicDorvoChoice.DebugWindow;

    [Option(ThemedChoice)]
    public int Dynamic_Dorvo_Choice_Duration_Minutes => DynamicDorvoChoiceOfferConfig.DurationMinutes(ThemedChoiceSkin);

    [Option(ThemedChoice)]
    public int Dynamic_Dorvo_Choice_Cooldown_Minutes => DynamicDorvoChoiceOfferConfig.CooldownMinutes(ThemedChoiceSkin);

    [Option(ThemedChoice, "Skin")]
    public string Dynamic_Dorvo_Choice_Skin => DynamicDorvoChoice.DebugSkins;

    [Option(ThemedChoice, "Packages")]
    public string Dynamic_Dorvo_Choice_Packages => DynamicDorvoChoice.DebugPackages;

    static DynamicDorvoChoiceOfferService DynamicDorvoChoice => DynamicDorvoChoiceOfferService.Instance;

    static string? ThemedChoiceSkin => DynamicDorvoChoice.VariantId;

    [Option(ThemedChoice)]
    public void Trigger_Dynamic_Dorvo_Choice_Now() => DynamicDorvoChoice.DebugTriggerNow(0);

    [Option(ThemedChoice)]
    public void Cycle_Dynamic_Dorvo_Choice_Skin_Override() => DynamicDorvoChoice.DebugCycleVariantOverride();

    [Option(ThemedChoice)]
    static IEnumerable<OptionRow> ThemedChoiceRows() => new LiveOpsRows<DynamicDorvoChoiceOfferService>("Dynamic_Dorvo_Choice")
    {
        Reset = static offer => offer.DebugResetEvent(),
        ResetName = "Reset_Dynamic_Dorvo_Choice_Offer",
        EndNow = static offer => offer.DebugEndEventNow(),
        EndNowName = "End_Dynamic_Dorvo_Choice_Offer_Now",
    }.Build();
}
