/*
 * Carries the token in slot 1 of a MessagePack array, behind the version in slot 0.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A recovery token for the account. Never log it.</summary>
[MessagePackObject]
public sealed class GetAuthRecoveryTokenResponseDto
{
    public GetAuthRecoveryTokenResponseDto() { }

    public GetAuthRecoveryTokenResponseDto(string? recoveryToken) => RecoveryToken = recoveryToken;

    /// <summary>
    /// MessagePack matches these parameters to the keys by position, so their order must follow the
    /// Key numbers.
    /// </summary>
    [SerializationConstructor]
    public GetAuthRecoveryTokenResponseDto(int version, string? recoveryToken) =>
        (Version, RecoveryToken) = (version, recoveryToken);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? RecoveryToken { get; set; }
}
