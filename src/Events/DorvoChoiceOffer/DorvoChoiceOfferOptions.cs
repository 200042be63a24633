using Core.LiveOps;
using Core.LiveOps.DorvoChoiceOffer;

namespace Core.Options;

/// <summary>Steers the choice offer, and shows what it sells.</summary>
sealed class DorvoChoiceOfferOptions : DebugOptions
{
    const string DorvoChoiceCategory = "Dorvo Choice Offer";

    [Option(DorvoChoiceCategory)] public bool AB_DorvoChoiceOffer_Enabled => DorvoChoiceOfferFeature.Enabled;
    [Option(DorvoChoiceCategory, "Status")] public string Dorvo_Choice_Status => DorvoChoiceOfferService.Instance.DebugStatus;
    [Option(DorvoChoiceCategory)] public int Dorvo_Choice_Duration_Minutes => DorvoChoiceOfferConfig.DurationMinutes;
    [Option(DorvoChoiceCategory)] public int Dorvo_Choice_Cooldown_Minutes => DorvoChoiceOfferConfig.CooldownMinutes;

    [Option(DorvoChoiceCategory, "Packages")]
    public string Dorvo_Choice_Packages => DorvoChoiceOfferService.Instance.DebugPackages;

    [Option(DorvoChoiceCategory)]
    public void Trigger_Dorvo_Choice_Now() => DorvoChoiceOfferService.Instance.DebugTriggerNow(0);

    [Option(DorvoChoiceCategory)]
    static IEnumerable<OptionRow> DorvoChoiceRows() => new LiveOpsRows<DorvoChoiceOfferService>("Dorvo_Choice")
    {
        Reset = static offer => offer.DebugResetEvent(),
        ResetName = "Reset_Dorvo_Choice_Offer",
        EndNow = static offer => offer.DebugEndEventNow(),
        EndNowName = "End_Dorvo_Choice_Offer_Now",
    }.Build();
}
