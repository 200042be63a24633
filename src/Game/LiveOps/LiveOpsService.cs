using Core.Gameplay;
using Core.Shop;
using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Base of the service of an event or offer: it holds the saved state, and reads it again when the save is replaced.
/// </summary>
/// <param name="featureKey">Names the asset pack.</param>
/// <param name="stateKey">The setting that holds the state.</param>
/// <param name="logTag">Such as "[DartNight]".</param>
public abstract class LiveOpsService<TSelf, TState>(
    string featureKey, string stateKey, string logTag, uint stateFlags = ConfigFlags.Synced)
    : Service<TSelf>, ILiveOpsFeature, IPlayerSaveReloadable
    where TSelf : LiveOpsService<TSelf, TState>
    where TState : RoundState, new()
{
    readonly SavedState<TState> m_saved = new(stateKey, logTag, stateFlags);

    /// <summary>Null until all services exist.</summary>
    Outlook? m_announced;

    int m_handovers;
    bool m_isTicking;

    public event Action? Changed;

    /// <summary>The feature's name in <see cref="LiveOpsSessionPhase"/>.</summary>
    public static string QueueKey => typeof(TSelf).Name;

    public string FeatureKey => featureKey;

    public abstract LiveOpsButtonId ButtonId { get; }

    public bool IsFeatureEnabled => IsSwitchedOn || m_handovers > 0;

    public abstract int UnlockLevel { get; }

    public abstract bool HasActiveEvent { get; }

    public abstract long RemainingMs { get; }

    /// <summary>Counted as if the feature were switched on, for what is owed is paid in any case.</summary>
    public int OwedCount
    {
        get
        {
            m_handovers++;
            try { return CountOwed(); }
            finally { m_handovers--; }
        }
    }

    public int PlayerLevel => Foundation.PlayerLevel.Value;

    public virtual bool IsUnlocked => IsSwitchedOn && (MeetsUnlockLevel || PlaysOn);

    public virtual bool IsTeaserCandidate => false;

    public virtual string RoundId => "";

    public virtual bool HasEmptyResult => false;

    public virtual string? ClosedBecause => null;

    public bool IsIntroduced => State.IntroShown;

    /// <summary>A round that the player has begun is played out even if the unlock level is raised meanwhile.</summary>
    protected virtual bool PlaysOn => RoundId.Length > 0;

    /// <summary>
    /// A round that is due may begin by itself. While another save takes this one's place it would be lost, and begin once more;
    /// while the program ends, its time would run out unseen.
    /// </summary>
    protected bool MayBeginRound =>
        MeetsUnlockLevel && !IsHeldBySession && !PlayerSaveService.Instance.IsResetting && App.IsPlaying;

    /// <summary>By the <see cref="LiveOpsSessionPhase"/>.</summary>
    protected virtual bool IsHeldBySession => LiveOpsSessionPhase.HoldsWindowStart(QueueKey);

    /// <summary>Unlike for a round that is on record, and is played out.</summary>
    protected bool MeetsUnlockLevel => PlayerLevel >= UnlockLevel;

    protected static long NowMs => TimeUtility.UnixMilliseconds;

    /// <summary>By its settings, whatever is still owed.</summary>
    protected abstract bool IsSwitchedOn { get; }

    /// <summary>Changes with each step of the simulated rivals, so that screens show it.</summary>
    protected virtual long RivalsTick => 0;

    /// <summary>Changes with the settings that screens show before a round has its own copy of them.</summary>
    protected virtual int SettingsVersion => LiveOpsDocuments.Version;

    public TState State
    {
        get => m_saved.Value;
        set
        {
            value.UntoldResult ??= m_saved.Value.UntoldResult; // not shown yet when the next round begins
            m_saved.Value = value;
        }
    }

    public override void OnCreate()
    {
        if (this is ILevelListener listener) LevelListeners.Add(listener);
        PlayerSaveService.Instance.ResetCompleted += Tick;
        BackendService.Instance.RemoteConfig.Applied += Validate;
        LiveOpsSessionPhase.Exited += ClearEmptyResult;
        Load();
    }

    public override void OnLateCreate() => Tick();

    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) Tick();
    }

    public virtual void OnPlayerSaveReset()
    {
        Load();
        TickAndNotify();
    }

    /// <summary>
    /// Reentrant calls from listeners are ignored. While another save takes this one's place, whatever is due waits: what would be
    /// written then is lost.
    /// </summary>
    public void Tick()
    {
        if (m_isTicking || PlayerSaveService.Instance.IsResetting) return;
        m_isTicking = true;
        try
        {
            if (IsSwitchedOn)
            {
                TickLifecycle();
                if (IsUnlocked && MayBeginRound) BeginDueRound();
            }
            else if (m_handovers == 0) PayWhileOff();
        }
        finally { m_isTicking = false; }

        if (m_announced == null) m_announced = Look();
        else if (m_announced != Look()) RaiseChanged();
    }

    /// <summary>
    /// Logs a warning for each mistake in the settings and what they sell. Called when settings have come from the server.
    /// </summary>
    public virtual void Validate() { }

    public int? TakeUntoldResult()
    {
        int? result = State.UntoldResult;
        if (result == null) return null;
        State.UntoldResult = null;
        Save();
        return result;
    }

    public IDisposable BeginHandover()
    {
        m_handovers++;
        return new Handover(this);
    }

    public abstract double CalculatePriorityScore();

    /// <summary>Settles a round whose time is up. Runs only while the feature is switched on.</summary>
    protected abstract void TickLifecycle();

    /// <summary>Starts a round that is due, unless another is on record. Called after each tick in which one may begin by itself.</summary>
    protected virtual void BeginDueRound() { }

    /// <summary>Makes room for the next round.</summary>
    /// <returns>How this one ended, for <see cref="TakeUntoldResult"/>.</returns>
    protected virtual int DismissEmptyResult() => 0;

    /// <summary>Stays 0 where whatever is won or bought is paid at once.</summary>
    protected virtual int CountOwed() => 0;

    /// <summary>
    /// Runs instead while the feature is switched off and owes something: pays what the player has earned and can't claim now.
    /// </summary>
    protected virtual void SettleWhileOff() { }

    /// <summary>A flow of its own shows what <see cref="SettleWhileOff"/> has paid.</summary>
    protected virtual bool ShowsWhatItSettles => false;

    /// <summary>Called after the state was loaded: repair it, and rebuild what depends on it.</summary>
    protected virtual void OnStateLoaded() { }

    /// <summary>Reports the start of the round on record, which is marked as reported and saved before.</summary>
    /// <param name="isMigrated">A version that didn't report starts has begun it.</param>
    protected virtual void ReportStarted(bool isMigrated) { }

    /// <summary>Queues a flow that shows how the round has ended, if it is due. The player has asked for it.</summary>
    protected static bool Request<TFlow>() where TFlow : BlockSequence
    {
        if (!MenuFlows.CanRun<TFlow>()) return false;
        LiveOpsSessionPhase.MarkPlayerResolve(QueueKey);
        MenuFlows.Enqueue<TFlow>();
        return true;
    }

    /// <summary>Puts a new round on record, reports its start and notifies everybody.</summary>
    protected void Begin(TState round)
    {
        State = round;
        ReportStartOnce(isMigrated: false);
        RaiseChanged();
    }

    protected void MarkIntroduced()
    {
        if (!IsFeatureEnabled || RoundId.Length == 0 || IsIntroduced) return;
        State.IntroShown = true;
        SaveAndNotify();
    }

    protected void Save() => m_saved.Save();

    protected void RaiseChanged()
    {
        if (m_announced != null) m_announced = Look();
        Listeners.Notify(Changed);
    }

    protected void SaveAndNotify()
    {
        Save();
        RaiseChanged();
    }

    protected void TickAndNotify()
    {
        Tick();
        RaiseChanged();
    }

    protected void SaveTickAndNotify()
    {
        Save();
        TickAndNotify();
    }

    void ClearEmptyResult()
    {
        if (RoundId.Length > 0 && !HasActiveEvent) Tick(); // settles it
        if (!IsFeatureEnabled || !HasEmptyResult) return;
        int result = DismissEmptyResult(); // which may replace the state
        State.UntoldResult = result;
        SaveTickAndNotify();
    }

    /// <summary>
    /// Waits for the menu, or for the next start if the program ends: a level can't show it, and its coin counter would leave out what
    /// the player may need there. Before all services have started, nobody takes the lives and the minutes.
    /// </summary>
    void PayWhileOff()
    {
        var hub = UIController.Instance;
        if (!App.IsPlaying || !IsInitialized || (hub != null && !hub.MainUI.IsActive) || OwedCount == 0) return;
        m_handovers++;
        try
        {
            using (ShowsWhatItSettles ? null : PaidUnseen.AddAllGiven()) SettleWhileOff();
        }
        finally { m_handovers--; }

        if (ShowsWhatItSettles) MenuFlows.Enqueue<EndRewardSequence<TSelf>>(isForced: true);
        else PaidUnseen.RevealSoon();
    }

    Outlook Look() => new(
        IsFeatureEnabled, IsUnlocked, UnlockLevel, HasActiveEvent, HasTimeLeft: RemainingMs > 0, RoundId, RivalsTick,
        SettingsVersion);

    void Load()
    {
        m_saved.Load();
        OnStateLoaded();
        if (IsSwitchedOn) ReportStartOnce(isMigrated: true);
    }

    void ReportStartOnce(bool isMigrated)
    {
        if (RoundId.Length == 0 || State.AnalyticsStartSent) return;
        State.AnalyticsStartSent = true;
        Save();
        ReportStarted(isMigrated);
    }

    /// <summary>What can change without a call to the service: by the clock, the server or another feature.</summary>
    readonly record struct Outlook(
        bool IsEnabled, bool IsUnlocked, int UnlockLevel, bool HasActiveEvent, bool HasTimeLeft, string RoundId, long RivalsTick,
        int SettingsVersion);

    sealed class Handover(LiveOpsService<TSelf, TState> service) : IDisposable
    {
        bool m_isOver;

        public void Dispose()
        {
            if (m_isOver) return;
            m_isOver = true;
            service.m_handovers--;
            service.Tick();
        }
    }
}

/// <summary>Base of what a <see cref="LiveOpsService{TSelf, TState}"/> saves.</summary>
public abstract class RoundState
{
    public bool AnalyticsStartSent { get; set; }

    /// <summary>The player has seen the introduction of the round, or of its present stage, or their screen by itself.</summary>
    public bool IntroShown { get; set; }

    /// <inheritdoc cref="ILiveOpsFeature.TakeUntoldResult"/>
    public int? UntoldResult { get; set; }
}
