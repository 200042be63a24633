using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What a provider's sign-in has produced. Holds secrets: never log it.</summary>
[MessagePackObject]
public sealed class SocialCredentialDto
{
    /// <summary>"google", "apple" or "facebook".</summary>
    [Key(0)] public string? Provider { get; set; }

    [Key(1)] public string? IdToken { get; set; }

    [Key(2)] public string? AccessToken { get; set; }

    [Key(3)] public string? AuthorizationCode { get; set; }

    [Key(4)] public string? RawNonce { get; set; }

    [Key(5)] public string? ProviderUserId { get; set; }

    /// <summary>The server expects a seventh entry, which is always nil.</summary>
    [Key(6), JsonIgnore] public object? Reserved => null;
}
