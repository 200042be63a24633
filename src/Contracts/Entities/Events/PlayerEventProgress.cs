/*
 * Records a player's state, claimed steps and lobby for one entry into an event run. BuildId
 * composes an identifier from the run, the player and the entry number, but Id isn't filled from
 * it automatically.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Events;

/// <summary>How far one player has come in one run of an event.</summary>
[MessagePackObject]
public sealed class PlayerEventProgress
{
    public const int FirstEntry = 1;

    [Key(0), JsonPropertyName("id")] public string? Id { get; set; }

    [Key(1), JsonPropertyName("game_id")] public string? GameId { get; set; }

    [Key(2), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [Key(3), JsonPropertyName("event_instance_id")] public string? EventInstanceId { get; set; }

    [Key(4), JsonPropertyName("event_type")] public string? EventType { get; set; }

    [Key(5), JsonPropertyName("state")] public string? State { get; set; }

    /// <summary>
    /// Empty at first, though an explicit null in the data can replace the list.
    /// </summary>
    [Key(6), JsonPropertyName("claimed_steps")] public List<int>? ClaimedSteps { get; set; } = [];

    [Key(7), JsonPropertyName("finalized_at")] public DateTime? FinalizedAt { get; set; }

    [Key(8), JsonPropertyName("updated_at")] public DateTime UpdatedAt { get; set; }

    [Key(9), JsonPropertyName("lobby_id")] public string? LobbyId { get; set; }

    /// <summary>
    /// Starts at 1, not 0, so JSON without this field reads as the first entry.
    /// </summary>
    [Key(10), JsonPropertyName("entry_number")] public int EntryNumber { get; set; } = FirstEntry;

    /// <summary>
    /// ("run7", "p3", 1) gives "run7:p3:1". A null part becomes empty text, as in ":p3:1". The
    /// invariant culture keeps the text equal on every machine.
    /// </summary>
    public static string BuildId(string? eventInstanceId, string? playerId, int entryNumber) =>
        FormattableString.Invariant($"{eventInstanceId}:{playerId}:{entryNumber}");
}
