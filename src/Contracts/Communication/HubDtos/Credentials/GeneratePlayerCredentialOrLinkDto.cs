/*
 * Carries a provider's id and the token that it issued, behind a version number. The shorter
 * constructors leave the version at 1.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Exchanges a provider's token for the account that it belongs to. Never log it.</summary>
[MessagePackObject]
public sealed class GeneratePlayerCredentialOrLinkDto
{
    public GeneratePlayerCredentialOrLinkDto() { }

    public GeneratePlayerCredentialOrLinkDto(string? targetIdToken, string? providerId) =>
        (TargetIdToken, ProviderId) = (targetIdToken, providerId);

    /// <summary>
    /// MessagePack reads through this constructor: its parameters must stay in the order of keys 0,
    /// 1 and 2.
    /// </summary>
    [SerializationConstructor]
    public GeneratePlayerCredentialOrLinkDto(int version, string? targetIdToken, string? providerId) =>
        (Version, TargetIdToken, ProviderId) = (version, targetIdToken, providerId);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? TargetIdToken { get; set; }

    [Key(2)] public string? ProviderId { get; set; }
}
