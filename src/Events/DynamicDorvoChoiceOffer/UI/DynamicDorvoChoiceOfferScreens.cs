using Core.LiveOps;
using Core.LiveOps.DynamicDorvoChoiceOffer;

namespace Core;

/// <summary>The screens of the themed choice, which are those of its present skin.</summary>
public static class DynamicDorvoChoiceOfferScreens
{
    extension(UIController hub)
    {
        public FeatureScreen DynamicDorvoChoiceOfferUI => hub.Slot(static _ => new FeatureScreen("features/ice-cream-cart/Screen")
        {
            ClosesWithAll = false,
            Skin = static () => DynamicDorvoChoiceOfferService.Instance.CurrentVariant?.CanvasRef?.Key,
            SkinError = static () => SkinLacks("popup canvas", "open"),
            Opening = static cause => DynamicDorvoChoiceOfferService.Instance.NotifyScreenOpened(cause),
        });

        public ResultsSlot DynamicDorvoChoiceOfferResults => hub.Slot(
            static _ => new ResultsSlot("features/ice-cream-cart/Results")
            {
                ClosesWithAll = false,
                Skin = static () => DynamicDorvoChoiceOfferService.Instance.CurrentVariant?.ResultsRef?.Key,
                SkinError = static () => SkinLacks("results popup", "reveal with"),
                ResultsOpened = static _ => DynamicDorvoChoiceOfferService.Instance.NotifyResultsOpened(),
                ResultsClosed = static () => DynamicDorvoChoiceOfferService.Instance.NotifyResultsClosed(),
            });
    }

    static string SkinLacks(string screen, string use) =>
        $"{DynamicDorvoChoiceOfferService.Instance.Kind.LogTag} skin '{DynamicDorvoChoiceOfferService.Instance.VariantId}' "
        + $"has no {screen} on the service's variant list — nothing to {use}.";
}
