/*
 * Carries a lobby's identity, time span and standings from server to game, with one
 * EventLobbyStandingEntry for each row. It holds data only: no value is computed from another, so
 * whoever fills it must keep them consistent.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Events;

/// <summary>Players who compete in an event, as the server shows them.</summary>
[MessagePackObject]
public sealed class EventLobbyView
{
    [Key(0), JsonPropertyName("id")] public string? Id { get; set; }

    [Key(1), JsonPropertyName("event_instance_id")] public string? EventInstanceId { get; set; }

    [Key(2), JsonPropertyName("event_type")] public string? EventType { get; set; }

    [Key(3), JsonPropertyName("size")] public int Size { get; set; }

    [Key(4), JsonPropertyName("capacity")] public int Capacity { get; set; }

    [Key(5), JsonPropertyName("start_at")] public DateTime StartAt { get; set; }

    [Key(6), JsonPropertyName("end_at")] public DateTime EndAt { get; set; }

    /// <summary>
    /// A flag of its own, not derived from EndAt or from the rows' IsFinished.
    /// </summary>
    [Key(7), JsonPropertyName("is_finished")] public bool IsFinished { get; set; }

    [Key(8), JsonPropertyName("last_updated")] public DateTime LastUpdated { get; set; }

    /// <summary>
    /// Starts as an empty list, but an explicit null in the data replaces that, so readers must
    /// expect null.
    /// </summary>
    [Key(9), JsonPropertyName("standings")] public List<EventLobbyStandingEntry>? Standings { get; set; } = [];
}
