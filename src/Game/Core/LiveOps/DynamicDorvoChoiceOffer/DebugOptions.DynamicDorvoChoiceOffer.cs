using Core.LiveOps;
using Core.LiveOps.DynamicDorvoChoiceOffer;

namespace Core.Options;

/// <summary>Steers the themed choice, and shows its skins and what it sells.</summary>
public sealed partial class DebugOptions
{
    const string ThemedChoice = "Dynamic Dorvo Choice Offer";

    [Option(ThemedChoice, "Simulate skins not downloaded")]
    public bool Dynamic_Dorvo_Choice_Simulate_Skins_Not_Downloaded
    {
        get => DynamicDorvoChoice != null && DynamicDorvoChoice.DebugSimulateSkinsMissing;
        set => WithThemedChoice(offer => offer.DebugSetSimulateSkinsMissing(value));
    }

    [Option(ThemedChoice, "Status")]
    public string Dynamic_Dorvo_Choice_Status => AskThemedChoice(static offer => offer.DebugStatus);

    [Option(ThemedChoice, "Window")]
    public string Dynamic_Dorvo_Choice_Window => AskThemedChoice(static offer => offer.DebugWindow);

    [Option(ThemedChoice)]
    public int Dynamic_Dorvo_Choice_Duration_Minutes => DynamicDorvoChoiceOfferConfig.DurationMinutes(ThemedChoiceSkin);

    [Option(ThemedChoice)]
    public int Dynamic_Dorvo_Choice_Cooldown_Minutes => DynamicDorvoChoiceOfferConfig.CooldownMinutes(ThemedChoiceSkin);

    [Option(ThemedChoice, "Skin")]
    public string Dynamic_Dorvo_Choice_Skin => AskThemedChoice(static offer => offer.DebugSkins);

    [Option(ThemedChoice, "Packages")]
    public string Dynamic_Dorvo_Choice_Packages => AskThemedChoice(static offer => offer.DebugPackages);

    static DynamicDorvoChoiceOfferService? DynamicDorvoChoice =>
        DynamicDorvoChoiceOfferService.HasInstance ? DynamicDorvoChoiceOfferService.Instance : null;

    static string? ThemedChoiceSkin => DynamicDorvoChoice != null ? DynamicDorvoChoice.VariantId : null;

    [Option(ThemedChoice)]
    public void Trigger_Dynamic_Dorvo_Choice_Now() => WithThemedChoice(offer => offer.DebugTriggerNow(0));

    [Option(ThemedChoice)]
    public void Cycle_Dynamic_Dorvo_Choice_Skin_Override() => WithThemedChoice(offer => offer.DebugCycleVariantOverride());

    [Option(ThemedChoice)]
    static IEnumerable<OptionRow> ThemedChoiceRows() => new LiveOpsRows<DynamicDorvoChoiceOfferService>("Dynamic_Dorvo_Choice")
    {
        Reset = static offer => offer.DebugResetEvent(),
        ResetName = "Reset_Dynamic_Dorvo_Choice_Offer",
        EndNow = static offer => offer.DebugEndEventNow(),
        EndNowName = "End_Dynamic_Dorvo_Choice_Offer_Now",
    }.Build();

    static string AskThemedChoice(Func<DynamicDorvoChoiceOfferService, string> ask) =>
        DynamicDorvoChoice != null ? ask(DynamicDorvoChoice) : "(no service)";

    static void WithThemedChoice(Action<DynamicDorvoChoiceOfferService> tell)
    {
        if (DynamicDorvoChoice != null) tell(DynamicDorvoChoice);
    }
}
