/*
 * Identifies a player by two values together, the provider and the user's id there.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Looks a player up by their id at a sign-in provider.</summary>
[MessagePackObject]
public sealed class GetPlayerByProviderDto
{
    public GetPlayerByProviderDto() { }

    /// <summary>
    /// Both parameters are nullable strings, so the compiler won't notice if they are swapped; the
    /// provider comes first.
    /// </summary>
    public GetPlayerByProviderDto(string? providerId, string? providerUid) =>
        (ProviderId, ProviderUid) = (providerId, providerUid);

    [SerializationConstructor]
    public GetPlayerByProviderDto(int version, string? providerId, string? providerUid) =>
        (Version, ProviderId, ProviderUid) = (version, providerId, providerUid);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? ProviderId { get; set; }

    [Key(2)] public string? ProviderUid { get; set; }
}
