/*
 * Carries a player and a token as a MessagePack array, with a version that starts at 1.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A token for another account. Never log it.</summary>
[MessagePackObject]
public sealed class GeneratePlayerCredentialsResponseDto
{
    /// <summary>
    /// Slot 1 has no member, so a constructor matched to keys by position wouldn't fit; MessagePack
    /// fills the properties through their setters.
    /// </summary>
    [SerializationConstructor]
    public GeneratePlayerCredentialsResponseDto() { }

    public GeneratePlayerCredentialsResponseDto(Player? player, string? token) => (Player, Token) = (player, token);

    public GeneratePlayerCredentialsResponseDto(int version, Player? player, string? token) =>
        (Version, Player, Token) = (version, player, token);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(2)] public Player? Player { get; set; }

    [Key(3)] public string? Token { get; set; }
}
