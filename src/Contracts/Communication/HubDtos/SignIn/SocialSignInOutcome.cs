namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What a sign-in has led to.</summary>
public enum SocialSignInOutcome
{
    None = 0,
    SignedIn = 1,
    LinkOffer = 2,
    NewAccountOffer = 3,
    ConflictOffer = 4,
    LoadOffer = 5,
}
