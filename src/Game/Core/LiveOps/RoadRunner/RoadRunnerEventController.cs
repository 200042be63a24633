using Core.AppQuit;

namespace Core.LiveOps.RoadRunner;

/// <summary>
/// Light the Lighthouse: for three days, wins in a row climb a ladder of steps with a chest on each. A loss costs only the wins on
/// the present step. A run follows the last without a pause, once nothing of that is owed.
/// </summary>
public sealed partial class RoadRunnerEventController()
    : LiveOpsService<RoadRunnerEventController, RoadRunnerState>(LiveOpsAssetService.RoadRunnerKey, StateKey, LogTag)
{
    public const string LogTag = "[RoadRunner]", StateKey = "road_runner_state";

    /// <summary>The ladder's name in the menu's queue.</summary>
    public const string QueueKey = "RoadRunnerEventController";

    const string StartSeenKey = "road_runner_start_seen";

    readonly LiveOpsSettingsCache<RoadRunnerBundleDto, RoadRunnerSettings> m_settings =
        new(RoadRunnerBundle.Document, RoadRunnerSettings.Resolve);

    [Authored] RoadRunnerConfig m_config = null!;

    public RoadRunnerSettings Settings => m_settings.Get(m_config.Document);

    /// <summary>A run keeps the one that it started with.</summary>
    public RoadRunnerLadder Ladder => new((HasEvent ? State.Steps : null) ?? Settings.Steps);

    public override LiveOpsButtonId ButtonId => LiveOpsButtonId.RoadRunner;
    public override bool IsFeatureEnabled => RoadRunnerFeature.Enabled;
    public override int UnlockLevel => Settings.UnlockLevel;
    public override bool IsUnlocked => base.IsUnlocked && Ladder.StepCount > 0;
    public override bool IsTeaserCandidate => IsFeatureEnabled && PlayerLevel < UnlockLevel;
    public override bool HasActiveEvent => HasEvent && !IsEnded;
    public override long RemainingMs => HasEvent ? Math.Max(0, State.EndMs - NowMs) : 0;
    public bool HasEvent => State.HasEvent;
    public string? EventId => State.EventId;
    public int ContentVersion => State.ContentVersion;
    public bool IsEnded => HasEvent && (RemainingMs == 0 || IsLadderFullyClaimed);
    public bool NeedsStartIntro => IsUnlocked && HasActiveEvent && !IsStartSeen;

    /// <summary>What has happened since each view last showed the ladder.</summary>
    public RoadRunnerUnseen Unseen { get; private set; } = new();

    static bool IsScreenOpen => UIController.Instance != null && UIController.Instance.RoadRunnerUI.IsShown;
    bool IsStartSeen => Config.Get(StartSeenKey, "") == EventId;

    public override void OnCreate()
    {
        base.OnCreate();
        LevelWinLiveOps.RoadRunnerUnlocked = () => IsUnlocked;
        LevelWinLiveOps.Join(LevelWinStep.RoadRunner, (level, _) => OnLevelWon(level));
    }

    public override void OnLateCreate()
    {
        if (AppQuitGuardService.HasInstance) AppQuitGuardService.Instance.Register(this);
        base.OnLateCreate();
    }

    /// <summary>Also during levels, so that a win counts for the run that is due by then.</summary>
    public override void OnUpdate() => Tick();

    public override double CalculatePriorityScore() =>
        LiveOpsButtonPriority.Score(HasEvent ? State.EndMs - State.StartMs : Settings.DurationMs);

    public void AcknowledgeStart()
    {
        if (!IsFeatureEnabled || !HasEvent || IsStartSeen) return;
        Config.Set(StartSeenKey, EventId, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        RaiseChanged();
    }

    public void StartNewEvent()
    {
        var (settings, now) = (Settings, NowMs);
        if (settings.Steps.Count == 0)
        {
            Log.Warning($"{LogTag} No ladder — neither road_runner_config nor a RoadRunnerConfig asset has steps; cannot start the event.");
            return;
        }

        SendCompletedIfDue();
        State = new RoadRunnerState
        {
            EventId = $"rr_{now}",
            StartMs = now,
            EndMs = now + settings.DurationMs,
            ConfigVersion = m_config.Version,
            Steps = [.. settings.Steps],
            ContentVersion = settings.ContentVersion,
            AnalyticsStartSent = true,
        };
        (Unseen, ResultsClaimPending) = (new RoadRunnerUnseen(), false);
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

    protected override void OnStateLoaded()
    {
        (Unseen, ResultsClaimPending) = (new RoadRunnerUnseen(), false);
        if (!HasEvent) return;
        State.Steps?.RemoveAll(static step => step == null);
        bool lacksSteps = State.Steps is not { Count: > 0 }, isUnreported = !State.AnalyticsStartSent;
        if (lacksSteps)
            (State.Steps, State.ContentVersion) = ([.. RoadRunnerSettings.Resolve(null, m_config.Document).Steps], State.ConfigVersion);
        State.AnalyticsStartSent = true;
        if (lacksSteps || isUnreported) Save();
        if (isUnreported) SendStartAndJoin(isMigrated: true);
    }

    protected override void TickLifecycle()
    {
        if (HasActiveEvent && NowMs < State.StartMs) MoveRunToNow();
        SendCompletedIfDue();
        SettleEmptyEndRewards();
        if (IsNewRunDue()) StartNewEvent();
        TryAdvanceStep();
    }

    bool IsNewRunDue() =>
        IsUnlocked && !HasActiveEvent && !HasPendingEndRewards && !ResultsClaimPending && !(IsLadderFullyClaimed && IsScreenOpen)
        && !LiveOpsSessionPhase.HoldsWindowStart(QueueKey);

    /// <summary>The clock was set back behind the start; the run would otherwise last for all that time as well.</summary>
    void MoveRunToNow()
    {
        (State.StartMs, State.EndMs) = (NowMs, NowMs + State.EndMs - State.StartMs);
        Save();
    }
}
