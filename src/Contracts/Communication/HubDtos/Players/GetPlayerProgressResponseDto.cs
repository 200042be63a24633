/*
 * Returns the progress as one text payload.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The progress that was last reported.</summary>
[MessagePackObject]
public sealed class GetPlayerProgressResponseDto
{
    [SerializationConstructor]
    public GetPlayerProgressResponseDto() { }

    public GetPlayerProgressResponseDto(string? payload) => Payload = payload;

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>
    /// May be null, and its format isn't checked or described by this type.
    /// </summary>
    [Key(1)] public string? Payload { get; set; }
}
