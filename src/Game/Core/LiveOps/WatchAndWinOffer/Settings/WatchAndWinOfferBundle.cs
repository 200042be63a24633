namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The video ladder's remote document.</summary>
public static class WatchAndWinOfferBundle
{
    static readonly LiveOpsDocument<WatchAndWinOfferBundleDto> s_document =
        new("watch_and_win_offer_config", WatchAndWinOfferService.LogTag);

    public static WatchAndWinOfferBundleDto? Doc => s_document.Doc;

    public static void ClearCache() => s_document.ClearCache();
}
