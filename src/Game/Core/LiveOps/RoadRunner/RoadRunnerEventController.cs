using Core.AppQuit;
using Core.Economy;

namespace Core.LiveOps.RoadRunner;

/// <summary>
/// Light the Lighthouse: for three days, wins in a row climb a ladder of steps with a chest on each. A loss costs only the wins on
/// the present step. A run follows the last without a pause, once nothing of that is owed.
/// </summary>
public sealed partial class RoadRunnerEventController()
    : LiveOpsService<RoadRunnerEventController, RoadRunnerState>(Key, StateKey, LogTag)
{
    public const string Key = "road_runner";
    public const string LogTag = "[RoadRunner]", StateKey = "road_runner_state";

    string? m_finishedNotifiedFor;

    /// <summary>Raised once for each run, when a tick first finds it ended.</summary>
    public event Action? Finished;

    /// <summary>A run keeps the one that it started with.</summary>
    public RoadRunnerLadder Ladder => new((HasEvent ? State.Steps : null) ?? RoadRunnerSettings.Current.Steps);

    public override LiveOpsButtonId ButtonId => new("RoadRunner", LiveOpsButtonGroup.IndividualEvent, 12);
    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, StartSeenKey, "Int_RoadRunnerCurrentStep"];

    public override bool IsFeatureEnabled => RoadRunnerFeature.Enabled;
    public override int UnlockLevel => RoadRunnerSettings.Current.UnlockLevel;
    public override bool IsUnlocked => base.IsUnlocked && Ladder.StepCount > 0;
    public override bool IsTeaserCandidate => IsFeatureEnabled && PlayerLevel < UnlockLevel && Ladder.StepCount > 0;
    public override bool HasActiveEvent => HasEvent && !IsEnded;
    public override long RemainingMs => HasEvent ? Math.Max(0, State.EndMs - NowMs) : 0;
    public bool HasEvent => State.HasEvent;
    public string? EventId => State.EventId;
    public int ContentVersion => HasEvent ? State.ContentVersion : -1;
    public bool IsEnded => HasEvent && (RemainingMs == 0 || IsLadderFullyClaimed);
    public bool CanJoin => IsUnlocked && HasActiveEvent;
    public double RemainingSeconds => RemainingMs / 1000.0;

    /// <summary>The win that unlocks the ladder isn't shown on the success popup.</summary>
    public bool IsSuccessProgressUnlocked => IsUnlocked && PlayerLevel > UnlockLevel;

    /// <summary>What has happened since each view last showed the ladder.</summary>
    public RoadRunnerUnseen Unseen { get; private set; } = new();

    static bool IsScreenOpen => UIController.Instance != null && UIController.Instance.RoadRunnerUI.IsShown;

    public override void OnLateCreate()
    {
        AppQuitGuardService.Instance.Register(this);
        base.OnLateCreate();
    }

    /// <summary>Ticks during levels too, so that a win counts for the run that is due by then.</summary>
    public override void OnUpdate()
    {
        if (!IsFeatureEnabled) (LastWinPoints, m_lastSeenWins) = (0, null);
        Tick();
    }

    public override double CalculatePriorityScore() =>
        LiveOpsButtonPriority.Score(HasEvent ? State.EndMs - State.StartMs : RoadRunnerSettings.Current.DurationMs);

    public void StartNewEvent()
    {
        var (settings, now) = (RoadRunnerSettings.Current, NowMs);
        if (!settings.HasSteps)
        {
            Log.Warning($"{LogTag} No ladder — neither road_runner_config nor a RoadRunnerConfig asset has steps; "
                + "cannot start the event.");
            return;
        }

        SendCompletedIfDue();
        State = new RoadRunnerState
        {
            EventId = $"rr_{now}",
            StartMs = now,
            EndMs = now + settings.DurationMs,
            ConfigVersion = m_currentConfigVersion,
            Steps = RoadRunnerSettings.CopySteps(settings.Steps),
            ContentVersion = settings.ContentVersion,
            AnalyticsStartSent = true,
        };
        (Unseen, ResultsClaimPending, m_finishedNotifiedFor) = (new RoadRunnerUnseen(), false, null);
        SaveWith(new RoadRunnerProgress(0, 0));
        SendStartAndJoin(isMigrated: false);
        RaiseChanged();
    }

    public void FinishEventNow()
    {
        if (!HasEvent) return;
        State.EndMs = NowMs;
        Save();
        RaiseChanged();
    }

    protected override void TickLifecycle()
    {
        TrackWinsForAnimation();
        SendCompletedIfDue();
        RaiseFinishedIfDue();
        SettleEmptyEndRewards();
        if (IsNewRunDue()) StartNewEvent();
        TryAdvanceStep();
    }

    void RaiseFinishedIfDue()
    {
        if (!IsEnded || m_finishedNotifiedFor == EventId) return;
        m_finishedNotifiedFor = EventId;
        Listeners.Notify(Finished);
    }

    bool IsNewRunDue() =>
        IsUnlocked && !HasActiveEvent && !HasPendingEndRewards && !ResultsClaimPending && !(IsLadderFullyClaimed && IsScreenOpen)
        && !LiveOpsSessionPhase.HoldsWindowStart(QueueKey);
}
