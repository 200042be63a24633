/*
 * Returns the stored progress as text in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The progress that the server holds after a report.</summary>
[MessagePackObject]
public sealed class SetPlayerProgressResponseDto
{
    [SerializationConstructor]
    public SetPlayerProgressResponseDto() { }

    public SetPlayerProgressResponseDto(string? resultPayload) => ResultPayload = resultPayload;

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>
    /// Slot 1 must stay the same for sender and reader, because the array carries no property
    /// names.
    /// </summary>
    [Key(1)] public string? ResultPayload { get; set; }
}
