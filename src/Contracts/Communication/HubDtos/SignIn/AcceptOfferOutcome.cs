namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What accepting an offer has led to.</summary>
public enum AcceptOfferOutcome
{
    None = 0,
    Linked = 1,
    Switch = 2,
    Conflict = 3,
}
