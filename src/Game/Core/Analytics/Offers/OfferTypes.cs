namespace Core.Analytics.Offers;

public static class OfferTypes
{
    /// <summary>Sold by the shop itself; all others belong to events that grant and report by themselves.</summary>
    public static bool IsShopSide(string? offerType) => offerType is "special_offer" or "level_end_offer" or "no_ads_offer";
}
