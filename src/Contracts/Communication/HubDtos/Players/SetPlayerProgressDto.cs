/*
 * Sends the report as one text payload, not as a numeric level.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Reports the player's level.</summary>
[MessagePackObject]
public sealed class SetPlayerProgressDto
{
    [SerializationConstructor]
    public SetPlayerProgressDto() { }

    /// <summary>
    /// Takes the text as it is, without parsing it.
    /// </summary>
    public SetPlayerProgressDto(string? payload) => Payload = payload;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? Payload { get; set; }
}
