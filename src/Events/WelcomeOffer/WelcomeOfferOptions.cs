using Core.LiveOps;
using Core.LiveOps.WelcomeOffer;

namespace Core.Options;

/// <summary>Where the welcome offer's settings come from.</summary>
sealed class WelcomeOfferOptions : DebugOptions
{
    [Option("Welcome Offer")]
    static IEnumerable<OptionRow> WelcomeOfferRows() => new LiveOpsRows<WelcomeOfferService>("Welcome_Offer")
    {
        Settings = static () => WelcomeOfferConfig.Settings,
        SourceSuffix = static () => ", product " + WelcomeOfferConfig.Settings.ProductId,
        Reload = WelcomeOfferBundle.ClearCache,
        RunningVersion = static offer => offer.HasActiveEvent ? offer.ContentVersion : null,
    }.Build();
}
