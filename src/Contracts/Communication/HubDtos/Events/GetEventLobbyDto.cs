/*
 * Names one event instance by id in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the player's lobby in an event.</summary>
[MessagePackObject]
public sealed class GetEventLobbyDto
{
    /// <summary>
    /// Marks the constructor that MessagePack must pick; the values follow through the setters.
    /// </summary>
    [SerializationConstructor]
    public GetEventLobbyDto() { }

    public GetEventLobbyDto(string? eventInstanceId) => EventInstanceId = eventInstanceId;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? EventInstanceId { get; set; }
}
