namespace Core.LiveOps.StepOffer;

/// <summary>The step offer's remote document.</summary>
public static class StepOfferBundle
{
    public static LiveOpsDocument<StepOfferBundleDto> Document { get; } = new("step_offer_config", StepOfferService.LogTag);

    public static StepOfferBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
