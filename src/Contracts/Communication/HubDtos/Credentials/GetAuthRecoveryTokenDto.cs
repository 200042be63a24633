using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for a token that brings the account back.</summary>
[MessagePackObject]
public sealed class GetAuthRecoveryTokenDto
{
    public GetAuthRecoveryTokenDto() { }

    [SerializationConstructor]
    public GetAuthRecoveryTokenDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
