using Core.Economy;
using Core.Events;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.Lives;

/// <summary>
/// The player's lives. A lost or abandoned attempt costs one, they regenerate one by one, and none is lost during unlimited
/// lives. Every change goes through the <see cref="EconomyService"/>, for which this is the applier.
/// </summary>
public sealed class LifeService : Service<LifeService>, IResourceApplier
{
    /// <summary>The countdown to the next life.</summary>
    const string RegenKey = "LivesRegen";
    const string UnlimitedKey = "UnlimitedLives";
    const string PendingUnlimitedKey = "PendingUnlimitedLivesMs";
    const string LivesAheadKey = "lives_ahead";
    const string UnlimitedRunMinutesKey = "lives_unlimited_run_minutes";
    const string AdminSource = "admin_panel";

    [Authored] IntVariable m_livesCount = null!;

    SecondsTick m_tick;
    bool m_ready;
    int m_deferUnlimitedDepth;
    bool m_attemptWon;

    /// <summary>Lives, the countdown to the next one, or the unlimited period changed.</summary>
    public event Action? LivesChanged;

    /// <summary>When off, lives are neither lost nor won, and every level can be played.</summary>
    public bool LivesEnabled => Config.Get("lives_enabled", true);

    /// <summary>A remote setting may replace the shipped number.</summary>
    public int MaxLives => Config.Get("max_lives", m_livesCount.Max);

    public float RegenMinutesPerLife => Config.Get("life_regen_minutes", 30f);

    public long RegenMs => (long)(RegenMinutesPerLife * 60_000);

    public int Lives
    {
        get => Within(0, m_livesCount.Value);
        set => m_livesCount.Value = Within(0, value);
    }

    /// <summary>No life can be lost now.</summary>
    public bool IsEndless => !LivesEnabled || HasUnlimited;

    public bool CanPlay => IsEndless || Lives > 0;

    public bool LivesAreMissing => !IsEndless && Lives < MaxLives;

    public bool IsRegenerating => Clock.CountdownExistsRepeating(RegenKey);

    public long RegenRemainingMs => IsRegenerating ? Clock.GetRemainingTimeRepeating(RegenKey) : 0;

    public TimeSpan TimeToFull
    {
        get
        {
            if (!LivesAreMissing) return TimeSpan.Zero;
            return TimeSpan.FromMilliseconds(RegenRemainingMs + (MaxLives - Lives - 1) * RegenMs);
        }
    }

    /// <summary>A period of unlimited lives is running. Periods add up, and end with full lives.</summary>
    public bool HasUnlimited => Clock.DataLoaded && Clock.CountdownExists(UnlimitedKey);

    public long UnlimitedRemainingMs => HasUnlimited ? Clock.GetRemainingTime(UnlimitedKey) : 0;

    public bool HasPendingUnlimited => PendingUnlimitedMs > 0;

    /// <summary>Granted, but not begun.</summary>
    public long PendingUnlimitedMs
    {
        get => Config.Get(PendingUnlimitedKey, 0L);
        private set => Config.Set(PendingUnlimitedKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    /// <summary>Ending the attempt now would cost a life.</summary>
    public bool IsAttemptAtRisk => CurrentAttempt.Id != null;

    /// <summary>The attempt that ended last has cost a life.</summary>
    public bool LifeLostThisAttempt { get; private set; }

    static CountdownService Clock => CountdownService.Instance;

    /// <summary>Lives that were given while none was missing. The next lost ones come back at once.</summary>
    static int LivesAhead
    {
        get => Config.Get(LivesAheadKey, 0);
        set => Config.Set(LivesAheadKey, value, ConfigFlags.Synced);
    }

    /// <summary>Minutes granted since the current period began.</summary>
    static long UnlimitedRunMinutes
    {
        get => Config.Get(UnlimitedRunMinutesKey, 0L);
        set => Config.Set(UnlimitedRunMinutesKey, Math.Max(value, 0), ConfigFlags.Synced);
    }

    static EconomyTransaction AdminTransaction => EconomyTransaction.For(AdminSource, PaymentMethod.Admin).WithGameGuid(null);

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        EconomyService.Instance.RegisterApplier(GameResourceType.Life, this);
        EconomyService.Instance.RegisterApplier(GameResourceType.InfiniteLives, this);

        // The save of another device may bring endless lives that haven't begun.
        PlayerSaveService.Instance.ResetCompleted += () => m_ready = false;
    }

    public override void OnUpdate()
    {
        if (m_ready && !m_tick.Next()) return;
        if (!LivesEnabled || !Clock.DataLoaded) return;
        if (!m_ready) CatchUp();
        else if (!CloseEndedUnlimited()) Regenerate();
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction) => type switch
    {
        GameResourceType.Life => delta < 0 ? ApplyLifeLoss(-delta) : ApplyLifeGain(delta, transaction.Payment),
        GameResourceType.InfiniteLives => ApplyUnlimited(delta),
        _ => ApplyResult.None(ChangeReasons.Unregistered),
    };

    /// <summary>Bypasses the economy, so nothing is reported.</summary>
    public void AddLife(int amount = 1) => IncreaseLives(amount);

    /// <inheritdoc cref="AddLife"/>
    public void RefillToMax() => IncreaseLives(MaxLives);

    /// <summary>Until it is disposed, what is granted waits for <see cref="ActivatePendingUnlimited"/>.</summary>
    public IDisposable DeferUnlimitedActivation()
    {
        m_deferUnlimitedDepth++;
        return new Deferral(() => m_deferUnlimitedDepth--);
    }

    public void ActivatePendingUnlimited()
    {
        if (!LivesEnabled || !HasPendingUnlimited) return;
        GrantUnlimited(PendingUnlimitedMs / 1000);
        PendingUnlimitedMs = 0;
    }

    public void BeginLevel() => m_attemptWon = LifeLostThisAttempt = false;

    public void OnLevelWon() => m_attemptWon = true;

    public void OnLevelFailed() => EndAttempt("level_fail", CurrentAttempt.Id);

    public void OnLevelQuit(string? gameGuid = null) => EndAttempt("level_quit", gameGuid ?? CurrentAttempt.Id);

    /// <summary>
    /// The program was ended in a level. That costs what giving up would have cost then: by now the life may have regenerated, or be
    /// about to.
    /// </summary>
    public void OnLevelAbandoned(DateTime leftUtc)
    {
        if (!LivesEnabled) return;
        if (!m_ready) CatchUp();
        var period = TimeSpan.FromMilliseconds(RegenMs);
        var elapsed = Time.UtcNow.UtcDateTime - leftUtc;
        bool wasRegenerating = IsRegenerating;
        if (!wasRegenerating && elapsed >= period) return;
        OnLevelQuit();

        // A life that was earned ahead comes back at once.
        if (wasRegenerating || !IsRegenerating || Clock.GetRepeatCount(RegenKey) > 0) return;
        Clock.SetEndTime(RegenKey, leftUtc + period);
        Listeners.Notify(LivesChanged);
    }

    /// <summary>As many as are missing: a tester who then takes one away wants to see it go.</summary>
    public void DebugAddLives(int amount) => Change(GameResourceType.Life, Math.Min(amount, MaxLives - Lives), AdminTransaction);

    public void DebugRefillToMax() => DebugAddLives(MaxLives);

    public void DebugRemoveLife() => Change(GameResourceType.Life, -1, AdminTransaction);

    public void DebugSetLives(int value)
    {
        if (LivesEnabled) SetLives(value);
    }

    public void DebugClearLives()
    {
        DebugStopUnlimited();
        LivesAhead = 0;
        if (Lives > 0) Change(GameResourceType.Life, -Lives, AdminTransaction);
        else DebugSetLives(0);
    }

    public void DebugGrantUnlimitedMinutes(int minutes) => Change(GameResourceType.InfiniteLives, minutes, AdminTransaction);

    public void DebugStopUnlimited()
    {
        if (!HasUnlimited) return;
        CloseUnlimitedRun(AdminSource, Time.UtcNow.UtcDateTime);
        Clock.StopCountdown(UnlimitedKey);
        Listeners.Notify(LivesChanged);
    }

    /// <summary>Moves the next life's regeneration later, or earlier if negative.</summary>
    public void DebugAdjustRegen(long deltaMs)
    {
        if (!LivesEnabled || !IsRegenerating) return;
        long remaining = Math.Max(RegenRemainingMs + deltaMs, 0);
        if (remaining > RegenMs) Clock.StartRepeatingCountdown(RegenKey, remaining, isPersistent: true);
        else Clock.SetEndTime(RegenKey, Time.UtcNow.UtcDateTime.AddMilliseconds(remaining));
        Listeners.Notify(LivesChanged);
    }

    /// <summary>Applies the time that passed while the game was closed.</summary>
    void CatchUp()
    {
        m_ready = true;
        Regenerate();
        ActivatePendingUnlimited();
    }

    /// <summary>One life for each period that has passed.</summary>
    void Regenerate()
    {
        if (HasUnlimited) return;
        int missing = MaxLives - Lives;
        if (missing <= 0)
        {
            if (IsRegenerating) Clock.StopCountdown(RegenKey);
        }
        else if (!IsRegenerating)
        {
            StartRegenIfNeeded();
        }
        else if (Clock.GetRepeatCount(RegenKey) is > 0 and var periods)
        {
            Change(GameResourceType.Life, Math.Min(periods, missing), EconomyTransaction.For("life_regen", PaymentMethod.Auto));
        }
    }

    void StartRegenIfNeeded()
    {
        if (!HasUnlimited && Lives < MaxLives && !IsRegenerating) StartRegen();
    }

    void StartRegen()
    {
        Clock.StartRepeatingCountdown(RegenKey, RegenMs, isPersistent: true);
        if (LivesAhead <= 0) return;
        LivesAhead--;
        Clock.SetEndTime(RegenKey, Time.UtcNow.UtcDateTime);
    }

    ApplyResult ApplyLifeLoss(long amount)
    {
        if (!LivesEnabled) return ApplyResult.None(ChangeReasons.Unregistered);
        int before = Lives;
        Lives = Within(m_livesCount.Min, before - amount);
        if (Lives == 0 && before > 0) AppLovinMaxService.TrackGameEvent("energy_depleted");
        StartRegenIfNeeded();
        Listeners.Notify(LivesChanged);
        return Applied(before - Lives, amount);
    }

    /// <summary>Coins buy only what is missing. Of all that is given in another way, no life is lost.</summary>
    ApplyResult ApplyLifeGain(long amount, PaymentMethod payment)
    {
        if (amount <= 0 || !LivesEnabled) return ApplyResult.None(ChangeReasons.Unregistered);
        int before = Lives;
        IncreaseLives(amount);
        int gained = Lives - before;
        if (gained < amount && payment != PaymentMethod.Coins)
            LivesAhead = int.CreateSaturating(LivesAhead + (Int128)amount - gained);
        return Applied(gained, amount);
    }

    static ApplyResult Applied(int done, long wanted) => new(done, done == wanted ? null : ChangeReasons.Clamped);

    void IncreaseLives(long amount)
    {
        if (amount <= 0 || !LivesEnabled) return;
        SetLives(Lives + Math.Min(amount, int.MaxValue));
    }

    /// <summary>Elapsed regeneration periods are consumed; the current one keeps running.</summary>
    void SetLives(long count)
    {
        Lives = Within(m_livesCount.Min, count);
        if (Lives >= MaxLives) Clock.StopCountdown(RegenKey);
        else if (IsRegenerating) Clock.ResetRepeatCount(RegenKey);
        else StartRegen();
        Listeners.Notify(LivesChanged);
    }

    /// <summary>A maximum below the minimum wins.</summary>
    int Within(int min, long count) => (int)Math.Min(Math.Max(count, min), MaxLives);

    /// <summary>Goes through the economy, which calls <see cref="Apply"/>.</summary>
    void Change(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (delta > 0) EconomyService.Instance.Grant(type, delta, transaction);
        else EconomyService.Instance.TrySpend(type, -delta, transaction);
    }

    /// <summary>Applies a grant of minutes, or the expiry of the run.</summary>
    ApplyResult ApplyUnlimited(long minutes)
    {
        if (minutes < 0)
        {
            UnlimitedRunMinutes = 0;
            return ApplyResult.Full(minutes);
        }

        if (minutes == 0 || !LivesEnabled) return ApplyResult.None(ChangeReasons.Unregistered);
        if (m_deferUnlimitedDepth > 0 || !Clock.DataLoaded) PendingUnlimitedMs += minutes * 60_000;
        else GrantUnlimited(minutes * 60);
        UnlimitedRunMinutes += minutes;
        return ApplyResult.Full(minutes);
    }

    void GrantUnlimited(long seconds)
    {
        if (seconds <= 0) return;
        long length = UnlimitedRemainingMs + seconds * 1000;
        Clock.StartRepeatingCountdown(UnlimitedKey, length, isPersistent: true);
        RefillToMax();
        EventManager.SendEvent(new UnlimitedLivesStartEvent(length / 1000.0));
    }

    /// <summary>False if there is no period of unlimited lives, running or expired.</summary>
    bool CloseEndedUnlimited()
    {
        if (!Clock.CountdownExistsRepeating(UnlimitedKey)) return false;
        if (Clock.GetRepeatCount(UnlimitedKey) <= 0) return true;
        var end = TimedRun.EndTimeOrNow(UnlimitedKey);
        Clock.StopCountdown(UnlimitedKey);
        CloseUnlimitedRun(EconomySources.TimedExpired(GameResourceType.InfiniteLives), end);
        RefillToMax();
        return true;
    }

    void CloseUnlimitedRun(string source, DateTime endUtc)
    {
        if (UnlimitedRunMinutes > 0)
            Change(GameResourceType.InfiniteLives, -UnlimitedRunMinutes, TimedRun.Closing(source, endUtc));
    }

    /// <summary>A lost or abandoned attempt costs one life, unless it was won or has cost one already.</summary>
    void EndAttempt(string source, string? gameGuid)
    {
        if (!LivesEnabled || HasUnlimited || m_attemptWon || LifeLostThisAttempt || Lives == 0) return;
        LifeLostThisAttempt = true;
        Change(GameResourceType.Life, -1, EconomyTransaction.For(source, PaymentMethod.Auto).WithGameGuid(gameGuid));
    }
}
