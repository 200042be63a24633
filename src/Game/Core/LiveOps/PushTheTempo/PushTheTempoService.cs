using Core.Shop;
using Core.Shop.Data;
using Engine.Maths;

namespace Core.LiveOps.PushTheTempo;

/// <summary>
/// Pier Wheel: twice a week a board of prizes, each of which is won once. The first spin is free and the others are bought. Wins
/// are banked and paid together, and a board stays on record until its bank is paid.
/// </summary>
public sealed partial class PushTheTempoService()
    : PresentedRoundService<PushTheTempoService, PushTheTempoState>(Key, StateKey, LogTag)
{
    public const string Key = "push_the_tempo";
    public const string LogTag = "[PushTheTempo]", StateKey = "push_the_tempo_state";
    public const string LastCompletedIdKeyPrefix = "push_the_tempo_last_completed_id_";

    [Authored] PushTheTempoTuningConfig? m_tuningConfigSlot1, m_tuningConfigSlot2;

    /// <summary>A board is never settled while its screen is open.</summary>
    bool m_screenOpen;

    public override LiveOpsButtonId ButtonId => new("PushTheTempo", LiveOpsButtonGroup.PinnedOffer, 6);

    public override IEnumerable<string> SyncedKeys =>
    [
        .. base.SyncedKeys, PendingPaidSpinsKey,
        .. PushTheTempoConfig.Slots.ToArray().SelectMany(static slot => slot.LastWindow.SyncedKeys),
    ];

    public override bool IsFeatureEnabled => HasEvent ? PushTheTempoFeature.Enabled : PushTheTempoConfig.Enabled;

    public override int UnlockLevel => PushTheTempoConfig.UnlockLevel;

    public override bool HasActiveEvent => RemainingMs > 0 && !State.Settled;

    public int Slot => HasEvent ? State.Slot : -1;

    public override bool IsResultsFlowInProgress =>
        State.ResultsFlowInProgress || (HasUnseenResults && (HasPendingClaimReveal || HasBankedRewards));

    public bool HasJoinableWindow => FindJoinableWindow().HasWindow;

    public long NextWindowStartMs => PushTheTempoConfig.NextStartMs(NowMs);

    public bool IsWaitingForNextStart => !HasActiveEvent && !HasUnseenResults && !HasPendingClaimReveal && !HasJoinableWindow;

    public override void OnCreate()
    {
        PushTheTempoConfig.SetTuning(0, m_tuningConfigSlot1);
        PushTheTempoConfig.SetTuning(1, m_tuningConfigSlot2);
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.PushTheTempo, delivery => OnSpinPurchaseGranted(delivery.ProductId, delivery));
    }

    public override double CalculatePriorityScore()
    {
        if (HasEvent) return LiveOpsButtonPriority.Score(RunWindowStartMs, EndMs);
        var earliest = PushTheTempoWindow.None;
        foreach (var slot in PushTheTempoConfig.Slots) earliest = Earlier(earliest, slot.GetWindow(NowMs));
        return LiveOpsButtonPriority.Score(earliest.StartMs, earliest.EndMs);
    }

    public void SetScreenOpen(bool open) => m_screenOpen = open;

    /// <summary>Settles a board whose last win has been presented.</summary>
    public bool TryFinalizeEvent()
    {
        if (!IsUnsettled || !AreAllTilesWon || HasPendingPresentation) return false;
        SettleEvent(expired: false);
        return true;
    }

    public void StartNextEvent()
    {
        if (!HasUnseenResults) State.ResultsFlowInProgress = false;
        else if (HasBankedRewards) Log.Warning($"{LogTag} StartNextEvent refused — the bank hasn't been paid yet.");
        else MoveOn();
        SaveAndNotify();
    }

    public void AcknowledgeResults()
    {
        FinishEvent();
        StartNextEvent();
    }

    protected override void OnStateLoaded()
    {
        State.Repair();
        HasPendingClaimReveal &= HasBankedRewards;
        if (!HasEvent || State.AnalyticsStartSent) return;
        State.AnalyticsStartSent = true;
        Save();
        ReportStart(migrated: true);
    }

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        RollPendingPaidSpins();
        if (IsUnsettled && !m_screenOpen && (IsEnded || AreAllTilesWon)) SettleEvent(expired: !AreAllTilesWon);

        // The program may have ended between the claim and the close of its popup.
        if (HasUnseenResults && !HasBankedRewards && !HasPendingClaimReveal) StartNextEvent();
        EnsureActiveEvent();
        RollPendingPaidSpins();
    }

    static PushTheTempoWindow Earlier(PushTheTempoWindow first, PushTheTempoWindow second) =>
        second.HasWindow && (!first.HasWindow || second.StartMs < first.StartMs) ? second : first;

    /// <summary>A board that an older version saved lacks it.</summary>
    long RunWindowStartMs => State.WindowStartMs > 0 ? State.WindowStartMs
        : PushTheTempoConfig.Get(Slot).GetWindow(StartMs) is var window && window.EventId == EventId ? window.StartMs : StartMs;

    PushTheTempoWindow FindJoinableWindow()
    {
        var chosen = PushTheTempoWindow.None;
        foreach (var slot in PushTheTempoConfig.Slots)
        {
            var window = slot.GetWindow(NowMs);
            if (window.IsActiveAt(NowMs) && PlayerLevel >= slot.UnlockLevel
                && !slot.LastWindow.Covers(new(true, window.StartMs, window.EndMs, window.NextStartMs)))
                chosen = Earlier(chosen, window);
        }

        return chosen;
    }

    void EnsureActiveEvent()
    {
        if (HasEvent || HasPendingClaimReveal || LiveOpsSessionPhase.IsInitial || !IsUnlocked) return;
        if (FindJoinableWindow() is { HasWindow: true } window) StartNewEvent(window);
    }

    void StartNewEvent(PushTheTempoWindow window)
    {
        var config = PushTheTempoConfig.Get(window.Slot);
        bool shuffle = config.ShuffleTiles && config.Tiles.Count > 1;
        var board = config.Tiles.Select(static tile => tile?.Clone() ?? new());
        State = new PushTheTempoState
        {
            EventId = window.EventId,
            Slot = window.Slot,
            StartMs = NowMs,
            WindowStartMs = window.StartMs,
            EndMs = window.EndMs,
            Board = [.. shuffle ? board.OrderBy(static _ => Rng.Shared.Range(0, int.MaxValue)) : board],
            RoundProductIds = [.. config.RoundProductIds],
            BoardShuffled = shuffle,
            AnalyticsStartSent = true,
            DeliveredGrantIds = State.DeliveredGrantIds,
        };
        Save();
        ReportStart(migrated: false);
        RaiseChanged();
    }

    void SettleEvent(bool expired)
    {
        (State.Settled, State.PresentedCount) = (true, SpinCount);
        Save();
        ReportSettled(expired);
        if (!HasBankedRewards) MoveOn();
        RaiseChanged();
    }

    void MoveOn()
    {
        ClearEvent();
        EnsureActiveEvent();
    }

    /// <summary>Ends the event for good: its window is not joined again.</summary>
    void ClearEvent()
    {
        using var step = GlobalSave.BeginStep();
        if (HasEvent) PushTheTempoConfig.Get(Slot).LastWindow.Set(EventId, RunWindowStartMs);
        State = new PushTheTempoState { DeliveredGrantIds = State.DeliveredGrantIds };
        Save();
    }
}
