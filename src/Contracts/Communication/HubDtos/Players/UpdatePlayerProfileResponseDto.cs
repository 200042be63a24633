/*
 * Wraps a player, who can be null, in a versioned array of two slots.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player with the new profile.</summary>
[MessagePackObject]
public sealed class UpdatePlayerProfileResponseDto
{
    /// <summary>
    /// Reading starts from the empty object and then sets the properties, which therefore need
    /// their setters.
    /// </summary>
    [SerializationConstructor]
    public UpdatePlayerProfileResponseDto() { }

    public UpdatePlayerProfileResponseDto(Player? player) => Player = player;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public Player? Player { get; set; }
}
