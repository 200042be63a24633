namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>Whether an install is organic or came through an ad.</summary>
public static class AttributionStatuses
{
    public const string Organic = "organic";
    public const string NonOrganic = "non_organic";
}
