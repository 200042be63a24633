/*
 * Returns the lobby and the player's progress together, so one answer can give both.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Events;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The lobby that the player has joined.</summary>
[MessagePackObject]
public sealed class JoinEventLobbyResponseDto
{
    [SerializationConstructor]
    public JoinEventLobbyResponseDto() { }

    /// <summary>
    /// Either argument may be null independently of the other, so a reader must check both.
    /// </summary>
    public JoinEventLobbyResponseDto(EventLobbyView? lobby, PlayerEventProgress? progress) =>
        (Lobby, Progress) = (lobby, progress);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public EventLobbyView? Lobby { get; set; }

    [Key(2)] public PlayerEventProgress? Progress { get; set; }
}
