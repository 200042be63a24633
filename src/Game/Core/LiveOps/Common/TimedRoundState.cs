using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Serialization;

namespace Core.LiveOps;

/// <summary>What every <see cref="TimedRoundService{TSelf, TState}"/> saves of its current round.</summary>
public abstract class TimedRoundState
{
    /// <summary>Empty between rounds.</summary>
    [AllowNull]
    public string EventId { get; set => field = value ?? ""; } = "";

    public long StartMs { get; set; }
    public long EndMs { get; set; }
    public string? ExpiryWarningDismissedEventId { get; set; }

    [JsonIgnore]
    public bool HasEvent => EventId.Length > 0;
}
