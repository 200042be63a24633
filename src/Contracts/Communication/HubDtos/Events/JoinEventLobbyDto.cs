using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for a place in a lobby of an event.</summary>
[MessagePackObject]
public sealed class JoinEventLobbyDto
{
    [SerializationConstructor]
    public JoinEventLobbyDto() { }

    public JoinEventLobbyDto(string? eventInstanceId) => EventInstanceId = eventInstanceId;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? EventInstanceId { get; set; }
}
