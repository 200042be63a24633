/*
 * Wraps the updated player in a versioned MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player with the registered device.</summary>
[MessagePackObject]
public sealed class RegisterPlayerDeviceResponseDto
{
    [SerializationConstructor]
    public RegisterPlayerDeviceResponseDto() { }

    /// <summary>
    /// Stores the reference without copying it, so later changes to the player show here too.
    /// </summary>
    public RegisterPlayerDeviceResponseDto(Player? player) => Player = player;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public Player? Player { get; set; }
}
