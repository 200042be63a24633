using Core.Gameplay;
using DorvoBrumo.Backend.Save;

namespace Core.LiveOps;

/// <summary>
/// Base of the service of an event or offer: it holds the saved state, and reads it again when the save is replaced.
/// </summary>
/// <param name="featureKey">Names the asset pack.</param>
/// <param name="stateKey">The setting that holds the state.</param>
/// <param name="logTag">Such as "[DartNight]".</param>
public abstract class LiveOpsService<TSelf, TState>(
    string featureKey, string stateKey, string logTag, uint stateFlags = ConfigFlags.Synced)
    : Service<TSelf>, ILiveOpsFeature, IPlayerSaveReloadable, ISyncedSettings
    where TSelf : LiveOpsService<TSelf, TState>
    where TState : class, new()
{
    readonly SavedState<TState> m_saved = new(stateKey, logTag, stateFlags);


    bool? m_lastFeatureEnabled;
    bool m_isTicking;

    public event Action? Changed;

    public string FeatureKey => featureKey;

    public abstract LiveOpsButtonId ButtonId { get; }

    public abstract bool IsFeatureEnabled { get; }

    public abstract int UnlockLevel { get; }

    public abstract bool HasActiveEvent { get; }

    public abstract long RemainingMs { get; }

    public int PlayerLevel => Foundation.PlayerLevel.Value;

    public virtual bool IsUnlocked => IsFeatureEnabled && PlayerLevel >= UnlockLevel;

    public virtual bool IsTeaserCandidate => false;

    /// <summary>The state; a service with further synced settings adds their keys.</summary>
    public virtual IEnumerable<string> SyncedKeys => m_saved.SyncedKeys;

    protected static long NowMs => TimeUtility.UnixMilliseconds;

    protected TState State
    {
        get => m_saved.Value;
        set => m_saved.Value = value;
    }

    public override void OnCreate()
    {
        if (this is ILevelListener listener) LevelListeners.Add(listener);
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

    /// <summary>Reentrant calls from listeners are ignored.</summary>
    public void Tick()
    {
        if (m_isTicking) return;
        bool isEnabled = IsFeatureEnabled, wasSwitched = m_lastFeatureEnabled == !isEnabled;
        (m_lastFeatureEnabled, m_isTicking) = (isEnabled, true);
        try
        {
            if (isEnabled) TickLifecycle();
            else SettleWhileOff();
        }
        finally { m_isTicking = false; }

        if (wasSwitched) RaiseChanged();
    }

    public abstract double CalculatePriorityScore();

    /// <summary>
    /// Settles a round whose time is up and starts one that is due. Runs only while the feature is switched on.
    /// </summary>
    protected abstract void TickLifecycle();

    /// <summary>Runs instead while the feature is switched off, and pays what the player has bought and can't claim now.</summary>
    protected virtual void SettleWhileOff() { }

    /// <summary>Called after the state was loaded: repair it, and rebuild what depends on it.</summary>
    protected virtual void OnStateLoaded() { }

    protected void Save() => m_saved.Save();

    protected void RaiseChanged() => Listeners.Notify(Changed);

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

    void Load()
    {
        m_saved.Load();
        OnStateLoaded();
    }
}
