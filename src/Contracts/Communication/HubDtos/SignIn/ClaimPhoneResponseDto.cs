using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the device is now the account's main one.</summary>
[MessagePackObject]
public sealed class ClaimPhoneResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Claimed { get; set; }

    /// <summary>Why not.</summary>
    [Key(2)] public string? Reason { get; set; }
}
