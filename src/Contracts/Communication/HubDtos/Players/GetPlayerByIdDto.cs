/*
 * Carries the id to look up in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Looks a player up by id.</summary>
[MessagePackObject]
public sealed class GetPlayerByIdDto
{
    public GetPlayerByIdDto() { }

    /// <summary>
    /// Accepts null and checks nothing, so a missing id isn't caught when the request is built.
    /// </summary>
    public GetPlayerByIdDto(string? playerId) => PlayerId = playerId;

    [SerializationConstructor]
    public GetPlayerByIdDto(int version, string? playerId) => (Version, PlayerId) = (version, playerId);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? PlayerId { get; set; }
}
