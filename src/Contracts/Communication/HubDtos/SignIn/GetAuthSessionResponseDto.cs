using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The state of the session.</summary>
[MessagePackObject]
public sealed class GetAuthSessionResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? Kind { get; set; }

    [Key(2)] public List<string>? SignedInProviders { get; set; }

    [Key(3)] public string? HomePlayerId { get; set; }

    /// <summary>The device can become the main one of the account.</summary>
    [Key(4)] public bool CanClaimPhone { get; set; }

    /// <summary>Becoming the main device would remove this one's own progress.</summary>
    [Key(5)] public bool ClaimRemovesProgress { get; set; }
}
