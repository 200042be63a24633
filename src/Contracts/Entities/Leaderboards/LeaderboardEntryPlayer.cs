/*
 * Carries one player's row within LeaderboardPlayer.Entries. It has no rank of its own: the place
 * follows from the order of that list. Keys 0 and 6 to 9 are unused, and the others must keep
 * their numbers for existing data to stay readable.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Entities.Leaderboards;

/// <summary>A row of a board of players.</summary>
[MessagePackObject]
public sealed class LeaderboardEntryPlayer
{
    [Key(1), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [Key(2), JsonPropertyName("name")] public string? Name { get; set; }

    [Key(3), JsonPropertyName("team_name")] public string? TeamName { get; set; }

    [Key(4), JsonPropertyName("profile_picture")] public ProfilePictureInfo? ProfilePicture { get; set; }

    /// <summary>
    /// Plain text, whereas the player's own picture is a ProfilePictureInfo.
    /// </summary>
    [Key(5), JsonPropertyName("team_profile_picture")] public string? TeamProfilePicture { get; set; }

    /// <summary>The player's level.</summary>
    [Key(10), JsonPropertyName("score")] public long Score { get; set; }

    /// <summary>The player's league.</summary>
    [Key(11), JsonPropertyName("progression1")] public int Progression1 { get; set; }

    [Key(12), JsonPropertyName("progression2")] public int Progression2 { get; set; }
}
