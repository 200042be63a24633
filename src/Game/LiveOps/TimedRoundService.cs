using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Serialization;

namespace Core.LiveOps;

/// <summary>Base of the events and offers that run one round at a time. An offer's button warns shortly before the end.</summary>
public abstract class TimedRoundService<TSelf, TState>(
    string featureKey, string stateKey, string logTag, uint stateFlags = ConfigFlags.Synced)
    : LiveOpsService<TSelf, TState>(featureKey, stateKey, logTag, stateFlags), ILiveOpsExpiryWarning
    where TSelf : TimedRoundService<TSelf, TState>
    where TState : TimedRoundState, new()
{
    /// <summary>
    /// A round is on record, running or over. Some events have none for the player while they are switched off; the state's own
    /// <see cref="TimedRoundState.HasEvent"/> then still tells of the record.
    /// </summary>
    public virtual bool HasEvent => State.HasEvent;

    /// <summary>Empty between rounds.</summary>
    public string EventId => State.EventId;

    public sealed override string RoundId => State.EventId;

    public long StartMs => State.StartMs;

    public long EndMs => State.EndMs;

    public override long RemainingMs => State.HasEvent ? Math.Max(0, EndMs - NowMs) : 0;

    public override bool HasActiveEvent => HasEvent && RemainingMs > 0;

    /// <summary>The round's time is up, and it hasn't been cleared yet.</summary>
    public virtual bool IsEnded => HasEvent && RemainingMs == 0;

    public bool ShowsExpiryWarning => IsFeatureEnabled
        && LiveOpsExpiryWarning.ShouldShow(HasActiveEvent, RemainingMs, EventId, State.ExpiryWarningDismissedEventId);

    public void AcknowledgeExpiryWarning()
    {
        if (!ShowsExpiryWarning) return;
        State.ExpiryWarningDismissedEventId = EventId;
        Save();
    }

    public virtual void DebugEndEventNow()
    {
        if (!State.HasEvent) return;
        State.EndMs = NowMs;
        SaveTickAndNotify();
    }

    /// <summary>The priority of a button whose place follows from the length of the round, or of the next one.</summary>
    protected double ScoreByLength(long nextDurationMs) =>
        LiveOpsButtonPriority.Score(State.HasEvent ? EndMs - StartMs : nextDurationMs);
}

/// <summary>What every <see cref="TimedRoundService{TSelf, TState}"/> saves of its current round.</summary>
public abstract class TimedRoundState : RoundState
{
    /// <summary>Empty between rounds.</summary>
    [AllowNull]
    public string EventId { get; set => field = value ?? ""; } = "";

    public long StartMs { get; set; }
    public long EndMs { get; set; }

    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public string? ExpiryWarningDismissedEventId { get; set; }

    [JsonIgnore]
    public bool HasEvent => EventId.Length > 0;
}
