/*
 * Names the account to be played by its player id, behind a version number; the token isn't part
 * of it.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for a token with which to play another account.</summary>
[MessagePackObject]
public sealed class GeneratePlayerCredentialsDto
{
    public GeneratePlayerCredentialsDto() { }

    public GeneratePlayerCredentialsDto(string? targetPlayerId) => TargetPlayerId = targetPlayerId;

    /// <summary>
    /// Takes the version from the wire, while the other constructors leave it at 1.
    /// </summary>
    [SerializationConstructor]
    public GeneratePlayerCredentialsDto(int version, string? targetPlayerId) =>
        (Version, TargetPlayerId) = (version, targetPlayerId);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? TargetPlayerId { get; set; }
}
