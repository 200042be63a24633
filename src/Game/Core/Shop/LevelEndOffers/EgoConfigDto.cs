namespace Core.Shop;

/// <summary>The settings document of the level-end offers, which stand in the order of their pages.</summary>
public sealed record EgoConfigDto(bool Enabled, List<EgoDto> Offers)
{
    public bool HasValidOffer => Offers.Exists(static offer => offer.IsValid);

    public EgoDto? Find(string? sku) => Offers.Find(offer => offer.IsValid && offer.Sku == sku);
}
