namespace Core.LiveOps.ProgressOffer;

/// <summary>The remote document of the progress offer.</summary>
public static class ProgressOfferBundle
{
    public static LiveOpsDocument<ProgressOfferBundleDto> Document { get; } = new("progress_offer_config",
        ProgressOfferService.LogTag);

    public static ProgressOfferBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
