namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>An offer of the server's shop, bought step by step.</summary>
public sealed class ShopOfferDto
{
    public string OfferId { get; set; } = "";

    public List<ShopStepDto> Steps { get; set; } = [];

    /// <summary>How often the player has bought it; picks the current step.</summary>
    public int Purchases { get; set; }
}
