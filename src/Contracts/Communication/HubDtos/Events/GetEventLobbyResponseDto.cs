/*
 * Wraps a nullable lobby view in a versioned MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Events;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player's lobby in an event.</summary>
[MessagePackObject]
public sealed class GetEventLobbyResponseDto
{
    [SerializationConstructor]
    public GetEventLobbyResponseDto() { }

    public GetEventLobbyResponseDto(EventLobbyView? lobby) => Lobby = lobby;

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>
    /// Starts as null, so a reader must check it before using the lobby.
    /// </summary>
    [Key(1)] public EventLobbyView? Lobby { get; set; }
}
