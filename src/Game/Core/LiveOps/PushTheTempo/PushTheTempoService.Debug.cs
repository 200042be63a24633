namespace Core.LiveOps.PushTheTempo;

/// <summary>Commands and status for the options panel.</summary>
public sealed partial class PushTheTempoService
{
    const string DebugEventIdPrefix = "debug_";

    public bool IsDebugEvent => EventId.StartsWith(DebugEventIdPrefix, StringComparison.Ordinal);

    public void DebugResetEvent()
    {
        Cancel();
        foreach (var slot in PushTheTempoConfig.Slots) slot.LastWindow.Forget();
        PushTheTempoBundle.ClearAllCaches();
        EnsureActiveEvent();
        RaiseChanged();
    }

    /// <summary>Starts a slot's board outside of its window.</summary>
    public void DebugStartEvent(int minutes, int slot)
    {
        ClaimBankedRewards(isAutoClaim: true);
        Cancel();
        long now = NowMs, end = now + Math.Max(1, minutes) * TimeSpan.MillisecondsPerMinute;
        StartNewEvent(new PushTheTempoWindow(slot > 0 ? 1 : 0, DebugEventIdPrefix + now, now, end, NextStartMs: 0));
    }

    public string DebugStateJson() => LiveOpsJson.Write(State);

    /// <summary>Logs a warning for each mistake in the slots and in the products of the running board.</summary>
    public void Validate()
    {
        var (midweek, weekend) = (PushTheTempoConfig.Get(0), PushTheTempoConfig.Get(1));
        string[] problems =
        [
            .. PushTheTempoAuthoring.CheckSlot(midweek),
            .. PushTheTempoAuthoring.CheckSlot(weekend),
            .. PushTheTempoAuthoring.CheckPair(midweek, weekend, NowMs),
            .. HasEvent && !IsDebugEvent
                ? PushTheTempoAuthoring.ValidateProducts(State.RoundProductIds, $"event '{EventId}' (slot {Slot + 1})")
                : [],
        ];
        foreach (string problem in problems) Log.Warning($"{LogTag} {problem}");
    }

    void Cancel()
    {
        HasPendingClaimReveal = false;
        SendCancelledIfUnsettled();
        ClearEvent();
    }
}
