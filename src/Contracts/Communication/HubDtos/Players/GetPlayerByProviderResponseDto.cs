/*
 * Wraps the player found in a versioned MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player of an id at a sign-in provider.</summary>
[MessagePackObject]
public sealed class GetPlayerByProviderResponseDto
{
    public GetPlayerByProviderResponseDto() { }

    /// <summary>
    /// Accepts null, so building an answer doesn't prove that a player was found; readers must
    /// check.
    /// </summary>
    public GetPlayerByProviderResponseDto(Player? player) => Player = player;

    [SerializationConstructor]
    public GetPlayerByProviderResponseDto(int version, Player? player) => (Version, Player) = (version, player);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public Player? Player { get; set; }
}
