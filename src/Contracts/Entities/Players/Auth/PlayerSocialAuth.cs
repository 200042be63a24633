using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players.Auth;

/// <summary>The sign-in providers that an account is linked to.</summary>
[MessagePackObject]
public sealed class PlayerSocialAuth
{
    [Key(0), JsonPropertyName("providers")] public Dictionary<string, SocialAuthProviderData?>? Providers { get; set; } = [];
}
