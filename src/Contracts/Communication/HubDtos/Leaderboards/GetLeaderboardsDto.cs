using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the boards that have changed.</summary>
[MessagePackObject]
public sealed class GetLeaderboardsDto
{
    [SerializationConstructor]
    public GetLeaderboardsDto() { }

    public GetLeaderboardsDto(DateTime lastSyncTime) => LastSyncTime = lastSyncTime;

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>The server's time of the last answer. The zero date asks for everything.</summary>
    [Key(1)] public DateTime LastSyncTime { get; set; }
}
