/*
 * Carries one competitor's place and score within EventLobbyView.Standings. MessagePack identifies
 * a field by its key number and JSON by its snake_case name, so either can break readers if
 * changed, while the C# names are free to change.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Entities.Events;

/// <summary>A row of a lobby's standings.</summary>
[MessagePackObject]
public sealed class EventLobbyStandingEntry
{
    /// <summary>
    /// Stored as given, not worked out from Score; 0 means that nobody has set it.
    /// </summary>
    [Key(0), JsonPropertyName("rank")] public int Rank { get; set; }

    [Key(1), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [Key(2), JsonPropertyName("username")] public string? Username { get; set; }

    [Key(3), JsonPropertyName("profile_picture")] public ProfilePictureInfo? ProfilePicture { get; set; }

    [Key(4), JsonPropertyName("score")] public long Score { get; set; }

    [Key(5), JsonPropertyName("is_finished")] public bool IsFinished { get; set; }

    [Key(6), JsonPropertyName("updated_at")] public DateTime UpdatedAt { get; set; }
}
