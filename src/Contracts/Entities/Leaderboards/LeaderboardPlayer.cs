/*
 * Holds the ordered rows of one player board with the time, type and country of its snapshot.
 * Serializers use the empty constructor and then the setters, while code can pass everything but
 * Id to the other one.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Enums;

namespace ZarederIdeve.Contracts.Entities.Leaderboards;

/// <summary>A snapshot of a board of players.</summary>
[MessagePackObject]
public sealed class LeaderboardPlayer
{
    [SerializationConstructor]
    public LeaderboardPlayer() { }

    public LeaderboardPlayer(string? snapshotId, DateTime snapshotTime, LeaderboardType type, string? countryCode,
        List<LeaderboardEntryPlayer>? entries)
    {
        SnapshotId = snapshotId;
        SnapshotTime = snapshotTime;
        Type = type;
        CountryCode = countryCode;
        // Keeps the caller's list itself, neither copied nor sorted, so it must arrive in order
        // and later changes to it show here.
        Entries = entries;
    }

    /// <summary>
    /// Generated for each new object and replaced when the data has an id; SnapshotId is separate
    /// and isn't generated.
    /// </summary>
    [Key(0), JsonPropertyName("id")] public string Id { get; set; } = Guid.NewGuid().ToString("N");

    [Key(1), JsonPropertyName("snapshot_id")] public string? SnapshotId { get; set; }

    [Key(2), JsonPropertyName("snapshot_time")] public DateTime SnapshotTime { get; set; }

    [Key(3), JsonPropertyName("type")] public LeaderboardType Type { get; set; }

    [Key(4), JsonPropertyName("country_code")] public string? CountryCode { get; set; }

    /// <summary>The best first.</summary>
    [Key(5), JsonPropertyName("entries")] public List<LeaderboardEntryPlayer>? Entries { get; set; }
}
