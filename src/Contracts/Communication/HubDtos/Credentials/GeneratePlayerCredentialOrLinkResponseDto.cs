/*
 * Answers a GeneratePlayerCredentialOrLinkDto with the other account's summary, token and save,
 * each of which may be null.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Another account with its token and its save. Never log it.</summary>
[MessagePackObject]
public sealed class GeneratePlayerCredentialOrLinkResponseDto
{
    public GeneratePlayerCredentialOrLinkResponseDto() { }

    public GeneratePlayerCredentialOrLinkResponseDto(PlayerAccountSummary? other, string? token, PlayerSave? otherSave) =>
        (Other, Token, OtherSave) = (other, token, otherSave);

    /// <summary>
    /// MessagePack fills the parameters by key, 0 to 3, so a new property needs the next key and a
    /// parameter at the end.
    /// </summary>
    [SerializationConstructor]
    public GeneratePlayerCredentialOrLinkResponseDto(int version, PlayerAccountSummary? other, string? token,
        PlayerSave? otherSave)
    {
        Version = version;
        Other = other;
        Token = token;
        OtherSave = otherSave;
    }

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public PlayerAccountSummary? Other { get; set; }

    [Key(2)] public string? Token { get; set; }

    [Key(3)] public PlayerSave? OtherSave { get; set; }
}
