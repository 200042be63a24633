/*
 * Returns the changed player together with a custom sign-in token, both nullable, in a versioned
 * MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player without the provider, and a token to go on with. Never log it.</summary>
[MessagePackObject]
public sealed class UnlinkProviderResponseDto
{
    public UnlinkProviderResponseDto() { }

    public UnlinkProviderResponseDto(Player? player, string? customAuthToken) =>
        (Player, CustomAuthToken) = (player, customAuthToken);

    /// <summary>
    /// Used for reading: the three parameters stand in the order of keys 0, 1 and 2, which is how
    /// MessagePack pairs them.
    /// </summary>
    [SerializationConstructor]
    public UnlinkProviderResponseDto(int version, Player? player, string? customAuthToken) =>
        (Version, Player, CustomAuthToken) = (version, player, customAuthToken);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public Player? Player { get; set; }

    [Key(2)] public string? CustomAuthToken { get; set; }
}
