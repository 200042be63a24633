/*
 * Returns the player along with the time of the cloud save and optional recovery data.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The signed-in player.</summary>
[MessagePackObject]
public sealed class GetPlayerResponseDto
{
    public GetPlayerResponseDto() { }

    public GetPlayerResponseDto(Player? player) => Player = player;

    /// <summary>
    /// Covers slots 0 and 1; MessagePack sets SaveTimestamp and Recovery through their setters
    /// afterwards.
    /// </summary>
    [SerializationConstructor]
    public GetPlayerResponseDto(int version, Player? player) => (Version, Player) = (version, player);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public Player? Player { get; set; }

    /// <summary>The timestamp of the cloud save. Null if the server holds none.</summary>
    [Key(2), JsonPropertyName("save_timestamp")] public DateTime? SaveTimestamp { get; set; }

    /// <summary>
    /// No constructor takes this, so a sender must assign it separately.
    /// </summary>
    [Key(3), JsonPropertyName("recovery")] public GeneratePlayerCredentialOrLinkResponseDto? Recovery { get; set; }
}
