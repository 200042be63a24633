/*
 * Carries a short id in slot 1 of a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Looks a player up by short id.</summary>
[MessagePackObject]
public sealed class GetPlayerByShortIdDto
{
    public GetPlayerByShortIdDto() { }

    public GetPlayerByShortIdDto(string? shortId) => ShortId = shortId;

    [SerializationConstructor]
    public GetPlayerByShortIdDto(int version, string? shortId) => (Version, ShortId) = (version, shortId);

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>
    /// Kept as text, so any leading zeros survive the trip.
    /// </summary>
    [Key(1)] public string? ShortId { get; set; }
}
