/*
 * Wraps a SocialCredentialDto in a versioned message and, like it, must never be logged.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Signs in with a provider.</summary>
[MessagePackObject]
public sealed class SocialSignInDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public SocialCredentialDto? Credential { get; set; }
}
