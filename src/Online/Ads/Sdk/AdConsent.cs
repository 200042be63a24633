namespace DorvoBrumo.Ads;

/// <summary>Where the player is, as far as consent is concerned.</summary>
public sealed record AdConsent(ConsentGeography Geography, string? CountryCode, string DialogState = "Unknown");

/// <summary>Whose privacy rules apply.</summary>
public enum ConsentGeography
{
    Unknown,
    Gdpr,
    Other,
}
