/*
 * Brings the client the current view of an event lobby, or null, behind a version number.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Events;

namespace ZarederIdeve.Contracts.Communication.HubDtos.Client;

/// <summary>The player's lobby has changed.</summary>
[MessagePackObject]
public sealed class OnEventLobbyUpdatedDto
{
    /// <summary>
    /// Marks the constructor for MessagePack, which would otherwise have two to choose from.
    /// </summary>
    [SerializationConstructor]
    public OnEventLobbyUpdatedDto() { }

    public OnEventLobbyUpdatedDto(EventLobbyView? lobby) => Lobby = lobby;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public EventLobbyView? Lobby { get; set; }
}
