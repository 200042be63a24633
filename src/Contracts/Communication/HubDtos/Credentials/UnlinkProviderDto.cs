/*
 * Names the provider to remove by its id, in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Takes a sign-in provider off the account.</summary>
[MessagePackObject]
public sealed class UnlinkProviderDto
{
    public UnlinkProviderDto() { }

    /// <summary>
    /// Version isn't set here, so it keeps its initial value of 1.
    /// </summary>
    public UnlinkProviderDto(string? providerId) => ProviderId = providerId;

    [SerializationConstructor]
    public UnlinkProviderDto(int version, string? providerId) => (Version, ProviderId) = (version, providerId);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? ProviderId { get; set; }
}
