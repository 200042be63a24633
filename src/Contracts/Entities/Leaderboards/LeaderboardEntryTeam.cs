/*
 * Carries one team's row: its identity, score and number of members. Serializers start from the
 * empty constructor and set the properties, so an Id in the data replaces the one generated at
 * creation.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Leaderboards;

/// <summary>A row of a board of teams.</summary>
[MessagePackObject]
public sealed class LeaderboardEntryTeam
{
    [SerializationConstructor]
    public LeaderboardEntryTeam() { }

    /// <summary>
    /// Takes no Id, so the row keeps the fresh one from the initializer.
    /// </summary>
    public LeaderboardEntryTeam(string? teamId, string? name, string? profilePicture, int score, int memberCount,
        DateTime lastUpdated)
    {
        TeamId = teamId;
        Name = name;
        ProfilePicture = profilePicture;
        Score = score;
        MemberCount = memberCount;
        LastUpdated = lastUpdated;
    }

    /// <summary>
    /// 32 hex digits without hyphens, new for each object. Two rows for the same team therefore
    /// differ here; compare TeamId to recognize the team.
    /// </summary>
    [Key(0), JsonPropertyName("id")] public string Id { get; set; } = Guid.NewGuid().ToString("N");

    [Key(1), JsonPropertyName("team_id")] public string? TeamId { get; set; }

    [Key(2), JsonPropertyName("name")] public string? Name { get; set; }

    [Key(3), JsonPropertyName("profile_picture")] public string? ProfilePicture { get; set; }

    [Key(4), JsonPropertyName("score")] public int Score { get; set; }

    [Key(5), JsonPropertyName("member_count")] public int MemberCount { get; set; }

    [Key(6), JsonPropertyName("last_updated")] public DateTime LastUpdated { get; set; }
}
