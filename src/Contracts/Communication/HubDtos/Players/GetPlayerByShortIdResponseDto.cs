/*
 * Wraps the player in a versioned MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player of a short id.</summary>
[MessagePackObject]
public sealed class GetPlayerByShortIdResponseDto
{
    public GetPlayerByShortIdResponseDto() { }

    public GetPlayerByShortIdResponseDto(Player? player) => Player = player;

    /// <summary>
    /// Reading goes through here, with the version first and the player second to match keys 0 and
    /// 1.
    /// </summary>
    [SerializationConstructor]
    public GetPlayerByShortIdResponseDto(int version, Player? player) => (Version, Player) = (version, player);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public Player? Player { get; set; }
}
