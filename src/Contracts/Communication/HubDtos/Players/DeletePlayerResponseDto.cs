using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the account was deleted, and which account the device continues with.</summary>
[MessagePackObject]
public sealed class DeletePlayerResponseDto
{
    public DeletePlayerResponseDto() { }

    public DeletePlayerResponseDto(bool success) => Success = success;

    [SerializationConstructor]
    public DeletePlayerResponseDto(int version, bool success) => (Version, Success) = (version, success);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Success { get; set; }

    [Key(2)] public AccountSwitchDto? Switch { get; set; }
}
