/*
 * Holds the shared remote document of the welcome offer, which WelcomeOfferConfig combines with
 * the local settings; ClearCache drops its cached content.
 */
namespace Core.LiveOps.WelcomeOffer;

/// <summary>The remote document of the welcome offer.</summary>
public static class WelcomeOfferBundle
{
    public static LiveOpsDocument<WelcomeOfferBundleDto> Document { get; } =
        new("welcome_offer_config", WelcomeOfferService.LogTag);

    public static WelcomeOfferBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}
