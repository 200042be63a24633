using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>Reads the offers of the server's shop.</summary>
public static class ShopModelExtensions
{
    /// <summary>The last step stays once all have been bought; -1 without steps.</summary>
    public static int CurrentStepIndex(this ShopOfferDto? offer) =>
        offer?.Steps is { Count: > 0 } steps ? Math.Clamp(offer.Purchases, 0, steps.Count - 1) : -1;

    public static ShopStepDto? CurrentStep(this ShopOfferDto? offer) =>
        offer.CurrentStepIndex() is >= 0 and var index ? offer!.Steps[index] : null;
}
