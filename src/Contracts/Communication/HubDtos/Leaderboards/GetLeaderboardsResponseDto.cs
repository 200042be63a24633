/*
 * Wraps the collection of changed boards in a versioned MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The boards that have changed; those left out are unchanged.</summary>
[MessagePackObject]
public sealed class GetLeaderboardsResponseDto
{
    [SerializationConstructor]
    public GetLeaderboardsResponseDto() { }

    public GetLeaderboardsResponseDto(LeaderboardCollection? leaderboardCollection) =>
        LeaderboardCollection = leaderboardCollection;

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>
    /// Since unchanged boards are left out, a client must merge this into what it holds, not
    /// replace it.
    /// </summary>
    [Key(1)] public LeaderboardCollection? LeaderboardCollection { get; set; }
}
