using Core.Analytics;
using Core.Economy;
using Core.Gameplay;

namespace Core.LiveOps.RoadRunner;

/// <summary>
/// Light the Lighthouse: for three days, wins in a row climb a ladder of steps with a chest on each. A loss costs only the wins on
/// the present step. A run follows the last without a pause, once nothing of that is owed.
/// </summary>
public sealed class RoadRunnerEventController : TimedRoundService<RoadRunnerEventController, RoadRunnerState>,
    IEventAtStake, ILevelListener
{
    public const string Key = "road_runner";
    public const string LogTag = "[RoadRunner]", StateKey = "road_runner_state";

    /// <summary>Held the id of the run that was introduced, in old saves.</summary>
    const string StartSeenKey = "road_runner_start_seen";

    [Authored] IntVariable m_consecutiveWinCount = null!, m_currentStep = null!;

    /// <summary>A saved run names its revision by its place in this list, so entries are only ever added at the end.</summary>
    [Authored] List<RoadRunnerConfig?> m_configs = [];

    /// <summary>Also the content version that it reports; those of remote documents are numbered above it.</summary>
    [Authored] int m_currentConfigVersion;

    readonly RoadRunnerReports m_reports;
    string? m_finishedNotifiedFor;

    /// <summary>Null until the count was first read with the feature enabled.</summary>
    int? m_lastSeenWins;

    public RoadRunnerEventController() : base(Key, StateKey, LogTag) => m_reports = new RoadRunnerReports(this);

    /// <summary>Raised once for each run, when a tick first finds it ended.</summary>
    public event Action? Finished;

    /// <summary>A run keeps the one that it started with.</summary>
    public RoadRunnerLadder Ladder => new((HasEvent ? State.Steps : null) ?? RoadRunnerSettings.Current.Steps);

    public override LiveOpsButtonId ButtonId => new("RoadRunner", LiveOpsButtonGroup.IndividualEvent, 12);

    protected override bool IsSwitchedOn => RoadRunnerFeature.Enabled;

    /// <summary>The last run stays on record until the next one begins.</summary>
    protected override bool PlaysOn => HasActiveEvent || HasPendingEndRewards || ResultsClaimPending;

    public override int UnlockLevel => RoadRunnerSettings.Current.UnlockLevel;

    public override bool IsUnlocked => base.IsUnlocked && Ladder.StepCount > 0;

    public override bool IsTeaserCandidate => IsSwitchedOn && PlayerLevel < UnlockLevel && Ladder.StepCount > 0;

    public int ContentVersion => HasEvent ? State.ContentVersion : -1;

    public override bool HasActiveEvent => HasEvent && !IsEnded;

    public override bool IsEnded => base.IsEnded || (HasEvent && IsLadderFullyClaimed);

    public bool CanJoin => IsUnlocked && HasActiveEvent;

    public double RemainingSeconds => RemainingMs / 1000.0;

    /// <summary>The win that unlocks the ladder isn't shown on the success popup.</summary>
    public bool IsSuccessProgressUnlocked => IsUnlocked && PlayerLevel > UnlockLevel;

    /// <summary>What has happened since each view last showed the ladder.</summary>
    public RoadRunnerUnseen Unseen { get; private set; } = new();

    /// <summary>If false, only the menu button opens the screen of a new run.</summary>
    [Authored] public bool AutoShowStartPopup { get; private set; } = true;

    public bool NeedsStartIntro => CanJoin && !State.IntroShown;

    public IReadOnlyList<int> ClaimableSteps => State.ClaimableSteps;

    public IReadOnlyList<int> ClaimedSteps => State.ClaimedSteps;

    public bool HasPendingEndRewards => IsEnded && ClaimableSteps.Count > 0;

    /// <summary>The popup with a run's last rewards is open; the next run waits for it.</summary>
    public bool ResultsClaimPending { get; set; }

    /// <summary>Read every frame, so it checks without building the list.</summary>
    public bool HasPresentableEndRewards
    {
        get
        {
            if (!HasPendingEndRewards) return false;
            foreach (int index in State.ClaimableSteps)
            {
                if (Ladder.HasStep(index) && !IsStepClaimed(index) && Ladder.Steps[index].Rewards.Exists(static r => r.Amount > 0))
                    return true;
            }

            return false;
        }
    }

    public bool IsLadderFullyClaimed
    {
        get
        {
            int count = Ladder.StepCount, claimed = 0;
            while (claimed < count && IsStepClaimed(claimed)) claimed++;
            return count > 0 && claimed == count;
        }
    }

    /// <summary>The wins that the menu button has yet to collect, or collected last.</summary>
    public int LastWinPoints { get; private set; }

    /// <summary>Counted from the level that opens the ladder; a reached step sets it back.</summary>
    public int ConsecutiveWins => m_consecutiveWinCount.Value;

    public int CurrentStep => m_currentStep.Value;

    public RoadRunnerProgress Progress => new(CurrentStep, ConsecutiveWins);

    string IEventAtStake.WarningType => "RoadRunner";

    bool IEventAtStake.IsAtStake => IsClimbing && ConsecutiveWins > 0;

    static bool IsScreenOpen => UIController.Instance != null && UIController.Instance.RoadRunnerUI.IsShown;

    bool IsClimbing => CanJoin && Ladder.HasStep(CurrentStep);

    /// <summary>Ticks during levels too, so that a win counts for the run that is due by then.</summary>
    public override void OnUpdate()
    {
        if (!IsFeatureEnabled) (LastWinPoints, m_lastSeenWins) = (0, null);
        Tick();
    }

    public override double CalculatePriorityScore() => ScoreByLength(RoadRunnerSettings.Current.DurationMs);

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
        };
        (Unseen, ResultsClaimPending, m_finishedNotifiedFor) = (new RoadRunnerUnseen(), false, null);
        SaveWith(new RoadRunnerProgress(0, 0));
        Begin(State);
    }

    public void FinishEventNow() => DebugEndEventNow();

    public void AcknowledgeStart() => MarkIntroduced();

    public void BeginStartIntro()
    {
        AcknowledgeStart();
        Unseen.IntroScroll = true;
    }

    /// <summary>The player asks for the results; the next run may then begin even before the session's first level.</summary>
    public bool RequestEndResults() => !ResultsClaimPending && Request<RoadRunnerResultSequence>();

    public bool IsStepClaimable(int index) => State.ClaimableSteps.Contains(index);

    public bool IsStepClaimed(int index) => State.ClaimedSteps.Contains(index);

    public bool ClaimStep(int index)
    {
        if (!IsFeatureEnabled || !Ladder.HasStep(index) || !IsStepClaimable(index) || IsStepClaimed(index)) return false;
        GrantStep(index, isAutoClaim: false);
        RaiseChanged();
        return true;
    }

    public List<Reward> BuildPendingEndRewards() =>
        HasPendingEndRewards ? Reward.Aggregate(ClaimableSteps.Except(ClaimedSteps).SelectMany(Ladder.RewardsAt)) : [];

    /// <summary>Hands over the chests that the player hasn't opened by the end of the run.</summary>
    public void ClaimPendingEndRewards()
    {
        if (!HasPendingEndRewards) return;
        foreach (int index in ClaimableSteps.ToArray()) GrantStep(index, isAutoClaim: true);
        RaiseChanged();
    }

    void ILevelListener.OnLevelWon(LevelWin win)
    {
        if (IsUnlocked) m_consecutiveWinCount.Value++;
        OnLevelWon(win.Level);
    }

    void ILevelListener.OnLevelLost(FailCause cause)
    {
        if (IsFeatureEnabled) m_consecutiveWinCount.Value = 0;
    }

    /// <summary>The win has been counted already.</summary>
    public void OnLevelWon(int completedLevel)
    {
        if (!IsFeatureEnabled) return;
        if (IsClimbing) m_reports.SendProgress(completedLevel);
        TrackWinsForAnimation();
        TryAdvanceStep();
    }

    public void DebugMakeCurrentStepClaimable()
    {
        if (HasEvent && Ladder.HasStep(CurrentStep)) ReachStep(winsAfter: ConsecutiveWins);
        else Log.Warning($"{LogTag} No step at the current index — nothing to make claimable.");
    }

    public void NotifyScreenOpened(OpenCause cause)
    {
        if (IsFeatureEnabled) m_reports.ScreenOpened(cause);
    }

    public void NotifyScreenClosed(bool animationFinished) => m_reports.ScreenClosed(animationFinished);

    public void NotifyResultsOpened() => m_reports.ResultsOpened();

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    protected override int CountOwed() => ClaimableSteps.Count;

    protected override void TickLifecycle()
    {
        TrackWinsForAnimation();
        SendCompletedIfDue();
        RaiseFinishedIfDue();
        SettleEmptyEndRewards();
        TryAdvanceStep();
    }

    protected override void BeginDueRound()
    {
        if (!HasActiveEvent && !HasPendingEndRewards && !ResultsClaimPending && !(IsLadderFullyClaimed && IsScreenOpen))
            StartNewEvent();
    }

    protected override void SettleWhileOff()
    {
        foreach (int index in State.ClaimableSteps.ToArray()) GrantStep(index, isAutoClaim: true);
        RaiseChanged();
    }

    protected override void OnStateLoaded()
    {
        RoadRunnerSettings.SetBackup(GetConfigForVersion(m_currentConfigVersion), m_currentConfigVersion);
        (Unseen, ResultsClaimPending, m_finishedNotifiedFor, m_lastSeenWins) = (new RoadRunnerUnseen(), false, null, null);
        if (!HasEvent) return;
        State.IntroShown |= Config.Get(StartSeenKey, "") == EventId;

        // A ladder without steps could never be climbed, and would lock the event.
        State.Steps = State.Steps is { Count: > 0 } steps ? RoadRunnerSettings.CopySteps(steps) : null;
        if (State.Steps == null)
        {
            var legacy = GetConfigForVersion(State.ConfigVersion);
            if (RoadRunnerSettings.BackfillLegacyLadder(State, legacy != null ? legacy.Document : null)) Save();
        }

        if (State.ClaimableSteps.TrueForAll(index => !string.IsNullOrEmpty(State.StepGrantIds.GetValueOrDefault(index)))) return;
        foreach (int index in State.ClaimableSteps) EnsureStepGrantId(index);
        Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.SendStartAndJoin(isMigrated);

    void RaiseFinishedIfDue()
    {
        if (!IsEnded || m_finishedNotifiedFor == EventId) return;
        m_finishedNotifiedFor = EventId;
        Listeners.Notify(Finished);
    }

    /// <summary>Steps that pay nothing need no popup.</summary>
    void SettleEmptyEndRewards()
    {
        if (!ResultsClaimPending && !HasPresentableEndRewards) ClaimPendingEndRewards();
    }

    string EnsureStepGrantId(int index) =>
        State.StepGrantIds.GetValueOrDefault(index) is { Length: > 0 } id ? id : State.StepGrantIds[index] = GrantIds.New();

    void GrantStep(int index, bool isAutoClaim)
    {
        var (rewards, grantId) = (IsStepClaimed(index) ? [] : Ladder.RewardsAt(index), EnsureStepGrantId(index));
        var transaction =
            EconomyTransaction.For(EconomySources.Event(FeatureKey), isAutoClaim ? PaymentMethod.Auto : PaymentMethod.Free)
            .WithSourceId($"{index}").WithLiveOps(FeatureKey, EventId).WithGrant(grantId);
        if (isAutoClaim) transaction = transaction.WithAnnouncement(AnnouncementSource.ResultClaim);
        if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
        State.ClaimableSteps.Remove(index);
        if (!IsStepClaimed(index)) State.ClaimedSteps.Add(index);
        Save();
        if (Ladder.HasStep(index)) m_reports.SendStepCompleted(index, isAutoClaim, rewards, grantId);
    }

    /// <summary>Must see the count before a reached step sets it back.</summary>
    void TrackWinsForAnimation()
    {
        int before = m_lastSeenWins ?? ConsecutiveWins, gain = ConsecutiveWins - before;
        m_lastSeenWins = ConsecutiveWins;
        if (gain <= 0) return;
        Unseen.Win = true;
        if (Unseen.CollectFrom == null) LastWinPoints = 0;
        if (!IsClimbing) return;
        LastWinPoints += gain;
        Unseen.CollectFrom ??= new RoadRunnerProgress(CurrentStep, before);
    }

    void TryAdvanceStep()
    {
        if (!HasEvent || !Ladder.HasStep(CurrentStep) || ConsecutiveWins < Ladder.RequiredAt(CurrentStep)) return;
        Unseen.StepFrom ??= CurrentStep;
        Unseen.CompletedStep = CurrentStep;
        ReachStep(winsAfter: 0);
    }

    void ReachStep(int winsAfter)
    {
        int index = CurrentStep;
        bool isNew = !IsStepClaimable(index) && !IsStepClaimed(index);
        if (isNew) State.ClaimableSteps.Add(index);
        EnsureStepGrantId(index);
        SaveWith(new RoadRunnerProgress(index + 1, winsAfter));
        if (isNew) m_reports.SendStepReached(index);
        RaiseChanged();
    }

    void SaveWith(RoadRunnerProgress progress)
    {
        m_currentStep.Value = progress.Step;
        m_consecutiveWinCount.Value = progress.Wins;
        m_lastSeenWins = progress.Wins;
        Save();
    }

    void SendCompletedIfDue()
    {
        if (State.CompletedSent || !IsEnded) return;
        State.CompletedSent = true;
        Save();
        m_reports.SendCompleted();
    }

    RoadRunnerConfig? GetConfigForVersion(int version) =>
        AuthoredRevisions.Find(m_configs, version, static config => config != null, $"{LogTag} No config");
}
