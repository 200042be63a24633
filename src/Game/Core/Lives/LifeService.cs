using Core.AppQuit;
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Ads;

namespace Core.Lives;

/// <summary>
/// The player's lives. A lost or abandoned attempt costs one, they regenerate one by one, and none is lost during unlimited
/// lives. Every change goes through the <see cref="EconomyService"/>, for which this is the applier.
/// </summary>
public sealed partial class LifeService : Service<LifeService>, IResourceApplier, IAppQuitGuard
{
    /// <summary>The countdown to the next life.</summary>
    const string RegenKey = "LivesRegen";

    [Authored] IntVariable m_livesCount = null!;
    [Authored] IntVariable m_winStreakCount = null!;

    SecondsTick m_tick;
    bool m_ready;

    /// <summary>Lives, the countdown to the next one, or the unlimited period changed.</summary>
    public event Action? LivesChanged;

    /// <summary>When off, lives are neither lost nor won, and every level can be played.</summary>
    public bool LivesEnabled => Config.Get("lives_enabled", true);

    public int MaxLives => Config.Get("max_lives", 5);

    public float RegenMinutesPerLife => Config.Get("life_regen_minutes", 30f);

    public long RegenMs => Math.Max(1, (long)(RegenMinutesPerLife * 60_000));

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

    static CountdownService Clock => CountdownService.Instance;

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        AppQuitGuardService.Instance.Register(this);
        EconomyService.Instance.RegisterApplier(GameResourceType.Life, this);
        EconomyService.Instance.RegisterApplier(GameResourceType.InfiniteLives, this);
    }

    public override void OnUpdate()
    {
        if (m_ready && !m_tick.Next()) return;
        if (!LivesEnabled || !PreLevelUnlimitedApplier.ClockReady) return;
        if (!m_ready) CatchUp();
        else if (!CloseEndedUnlimited()) Regenerate();
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction) => type switch
    {
        GameResourceType.Life => delta < 0 ? ApplyLifeLoss(-delta) : ApplyLifeGain(delta),
        GameResourceType.InfiniteLives => ApplyUnlimited(delta),
        _ => ApplyResult.None(ChangeReasons.Unregistered),
    };

    /// <summary>Bypasses the economy, so nothing is reported.</summary>
    public void AddLife(int amount = 1) => IncreaseLives(amount);

    /// <inheritdoc cref="AddLife"/>
    public void RefillToMax() => IncreaseLives(MaxLives);

    /// <summary>Applies the time that passed while the game was closed.</summary>
    void CatchUp()
    {
        m_ready = true;
        Regenerate();
        ActivatePendingUnlimited();
        if (m_abandoned is { } abandoned) ChargeAbandoned(abandoned);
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

    ApplyResult ApplyLifeGain(long amount)
    {
        if (amount <= 0 || !LivesEnabled) return ApplyResult.None(ChangeReasons.Unregistered);
        int before = Lives;
        IncreaseLives(amount);
        return Applied(Lives - before, amount);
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
        using (GlobalSave.BeginStep())
        {
            Lives = Within(m_livesCount.Min, count);
            if (Lives >= MaxLives) Clock.StopCountdown(RegenKey);
            else if (IsRegenerating) Clock.ResetRepeatCount(RegenKey);
            else StartRegen();
        }

        Listeners.Notify(LivesChanged);
    }

    void StartRegenIfNeeded()
    {
        if (!HasUnlimited && Lives < MaxLives && !IsRegenerating) StartRegen();
    }

    void StartRegen() => Clock.StartRepeatingCountdown(RegenKey, RegenMs, isPersistent: true);

    /// <summary>A maximum below the minimum wins.</summary>
    int Within(int min, long count) => (int)Math.Min(Math.Max(count, min), MaxLives);

    /// <summary>Goes through the economy, which calls <see cref="Apply"/>.</summary>
    void Change(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (delta > 0) EconomyService.Instance.Grant(type, delta, transaction);
        else EconomyService.Instance.TrySpend(type, -delta, transaction);
    }
}
