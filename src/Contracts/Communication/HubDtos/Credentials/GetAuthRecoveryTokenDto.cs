using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for a recovery token for the account.</summary>
[MessagePackObject]
public sealed class GetAuthRecoveryTokenDto
{
    public GetAuthRecoveryTokenDto() { }

    [SerializationConstructor]
    public GetAuthRecoveryTokenDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
