namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>So much of something, by the server's name for it.</summary>
public sealed class ShopRewardDto
{
    public string Type { get; set; } = "";

    public string Id { get; set; } = "";

    public long Amount { get; set; }
}
