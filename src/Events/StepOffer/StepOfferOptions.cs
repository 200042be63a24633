using Core.LiveOps;
using Core.LiveOps.StepOffer;
using DorvoBrumo.Ads;

namespace Core.Options;

/// <summary>Steers the step offer, and says why the player gets which variant.</summary>
sealed class StepOfferOptions : DebugOptions
{
    const string StepOfferCategory = "Step Offer";

    [Option(StepOfferCategory)]
    public string Step_Offer_Variant => DescribeVariant(StepOfferService.Instance);

    [Option(StepOfferCategory)]
    public StepOfferVariantOverrideOption Step_Offer_Force_Variant
    {
        get => StepOfferConfig.DebugVariant is (0 or 1) and var forced
            ? (StepOfferVariantOverrideOption)(forced + 1) : StepOfferVariantOverrideOption.Auto;
        set
        {
            Config.Set(StepOfferConfig.DebugVariantKey, (int)value - 1);
            GlobalSave.SaveToDisk();
            StepOfferService.Instance.DebugRefresh();
        }
    }

    [Option(StepOfferCategory)]
    public void Reset_Step_Offer_Ad_Seen() => StepOfferService.Instance.DebugResetAdVariantSeen();

    [Option(StepOfferCategory)]
    static IEnumerable<OptionRow> StepOfferRows() => new LiveOpsRows<StepOfferService>("Step_Offer")
    {
        Reset = static offer => offer.DebugResetEvent(),
        EndNow = static offer => offer.DebugEndEventNow(),
        Window = StepOfferConfig.DebugWindow,
        HasCooldown = true,
        Reload = StepOfferBundle.ClearCache,
        Settings = static () => StepOfferConfig.Settings,
        SourceSuffix = static () => $", ad ladders {StepOfferConfig.Settings.AdLaddersSource}",
        RunningVersion = static offer => offer.ContentVersion >= 0 ? offer.ContentVersion : null,
    }.Build();

    static string DescribeSegment(SegmentationService segments) =>
        segments.UserCampaignType + (segments.HasDebugOverride ? " override" : segments.IsDetermined ? "" : " pending");

    static string DescribeVariant(StepOfferService offer)
    {
        string resolved = offer.HasResolvedVariant ? $"{offer.ResolvedVariant}"
            : offer.IsPayerSuppressed ? "NONE (IAA payer)" : "NONE (classic suppressed)";
        string segment = DescribeSegment(SegmentationService.Instance);
        string running = offer.HasActiveEvent || offer.HasUnseenResults ? $"{offer.ActiveVariant}" : "none";
        string adLadder = StepOfferConfig.AdVariantEnabled || StepOfferConfig.DebugVariant == (int)StepOfferVariant.DailyAd
            ? $"v{offer.CurrentAdLadderVersion + 1}" : "off";
        return $"{resolved} (segment={segment}, payer={offer.IsPayer}, iaaPayer={offer.IsIaaPayer}, running={running}, "
            + $"adLadder={adLadder}, audienceGate={(StepOfferConfig.AdAudienceGate ? "on" : "off")}, "
            + $"adSeen={offer.HasSeenAdVariant})";
    }
}
