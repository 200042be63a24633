using Core.Shop.Data;
using DorvoBrumo.Backend.Save;
using Engine.Loop;

namespace Core.Economy;

/// <summary>
/// Windows of time in which a booster may be taken into every level. Consecutive grants form one run, which is reported as spent
/// when it ends, so that the ledger balances.
/// </summary>
public sealed class PreLevelUnlimitedApplier : IResourceApplier
{
    const string CountdownPrefix = "PlbUnlimited_";
    const string RunMinutesPrefix = "plb_unlimited_run_minutes_";
    const string PendingMsPrefix = "plb_unlimited_pending_ms_";

    static readonly Dictionary<GameResourceType, GameResourceType> s_windowByBooster = new()
    {
        [GameResourceType.Barrage] = GameResourceType.BarrageUnlimited,
    };

    static readonly Dictionary<GameResourceType, GameResourceType> s_boosterByWindow =
        s_windowByBooster.ToDictionary(static pair => pair.Value, static pair => pair.Key);

    static readonly GameResourceType[] s_windowTypes = [.. s_boosterByWindow.Keys];
    static readonly Dictionary<GameResourceType, string> s_countdownKeys = [];
    static int s_deferDepth;

    bool m_ready;
    SecondsTick m_tick;

    /// <summary>A window of this type began, ended, or is still open after a restart.</summary>
    public static event Action<GameResourceType>? Changed;

    public static IReadOnlyList<GameResourceType> WindowTypes => s_windowTypes;

    /// <summary>The countdown service is ready.</summary>
    public static bool ClockReady => CountdownService.Instance.DataLoaded;

    static CountdownService Clock => CountdownService.Instance;

    public static bool IsWindow(GameResourceType type) => s_boosterByWindow.ContainsKey(type);

    public static bool TryGetWindow(GameResourceType boosterType, out GameResourceType windowType) =>
        s_windowByBooster.TryGetValue(boosterType, out windowType);

    public static bool TryGetBooster(GameResourceType windowType, out GameResourceType boosterType) =>
        s_boosterByWindow.TryGetValue(windowType, out boosterType);

    public static PreLevelUnlimitedApplier Register(EconomyService economy)
    {
        var applier = new PreLevelUnlimitedApplier();
        foreach (var window in s_windowTypes) economy.RegisterApplier(window, applier);
        PlayerSaveService.Instance.ResetCompleted += () => applier.m_ready = false;
        return applier;
    }

    public static string CountdownKey(GameResourceType window) => ResourceNames.KeyOf(window, CountdownPrefix, s_countdownKeys);

    /// <summary>Minutes granted in the present run.</summary>
    public static long RunMinutes(GameResourceType window) => Read(RunMinutesPrefix, window);

    public static void SetRunMinutes(GameResourceType window, long value) => Write(RunMinutesPrefix, window, value);

    /// <summary>Granted, but not begun.</summary>
    public static long PendingMs(GameResourceType window) => Read(PendingMsPrefix, window);

    public static void SetPendingMs(GameResourceType window, long value) => Write(PendingMsPrefix, window, value);

    public static bool IsActive(GameResourceType windowType) =>
        IsWindow(windowType) && ClockReady && Clock.CountdownExists(CountdownKey(windowType));

    public static long RemainingMs(GameResourceType windowType) =>
        IsActive(windowType) ? Clock.GetRemainingTime(CountdownKey(windowType)) : 0;

    public static bool IsActiveForBooster(GameResourceType boosterType) =>
        TryGetWindow(boosterType, out var window) && IsActive(window);

    public static long RemainingMsForBooster(GameResourceType boosterType) =>
        TryGetWindow(boosterType, out var window) ? RemainingMs(window) : 0;

    public static DateTime? EndTimeUtcForBooster(GameResourceType boosterType) =>
        TryGetWindow(boosterType, out var window) && IsActive(window) ? Clock.GetEndTime(CountdownKey(window)) : null;

    /// <summary>Until the result is disposed, what is granted waits for <see cref="ActivatePending"/>.</summary>
    public static IDisposable DeferActivation()
    {
        s_deferDepth++;
        return new Deferral(static () => s_deferDepth--);
    }

    public static void ActivatePending(GameResourceType windowType)
    {
        if (!IsWindow(windowType) || !ClockReady || PendingMs(windowType) <= 0) return;
        Start(windowType, PendingMs(windowType));
        SetPendingMs(windowType, 0);
    }

    public static void ActivateAllPending()
    {
        foreach (var window in s_windowTypes) ActivatePending(window);
    }

    /// <summary>For the debug panel.</summary>
    public static void DebugStop(GameResourceType windowType)
    {
        if (IsActive(windowType)) Close(windowType, "admin_panel", Time.UtcNow.UtcDateTime);
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (!IsWindow(type)) return ApplyResult.None(ChangeReasons.Unregistered);
        if (delta < 0)
        {
            SetRunMinutes(type, 0);
            return ApplyResult.Full(delta);
        }

        long ms = delta * 60_000;
        if (s_deferDepth == 0 && ClockReady) Start(type, ms);
        else SetPendingMs(type, PendingMs(type) + ms);
        SetRunMinutes(type, RunMinutes(type) + delta);
        return ApplyResult.Full(delta);
    }

    /// <summary>Called in every frame; ends windows whose time is up.</summary>
    public void Tick(EconomyService economy)
    {
        if (!ClockReady) return;
        if (!m_ready) CatchUp();
        if (!m_tick.Next()) return;
        foreach (var window in s_windowTypes)
        {
            string key = CountdownKey(window);
            if (Clock.CountdownExistsRepeating(key) && Clock.GetRepeatCount(key) > 0)
                Close(window, EconomySources.TimedExpired(window), TimedRun.EndTimeOrNow(key));
        }
    }

    /// <summary>
    /// Starts the windows granted before the countdown service was ready, or on another device, and notifies listeners of those still
    /// open.
    /// </summary>
    void CatchUp()
    {
        m_ready = true;
        ActivateAllPending();
        foreach (var window in s_windowTypes)
        {
            if (IsActive(window)) Listeners.Notify(Changed, window);
        }
    }

    static void Start(GameResourceType window, long ms)
    {
        if (ms <= 0) return;
        Clock.StartRepeatingCountdown(CountdownKey(window), RemainingMs(window) + ms, isPersistent: true);
        Listeners.Notify(Changed, window);
    }

    static void Close(GameResourceType window, string source, DateTime endUtc)
    {
        Clock.StopCountdown(CountdownKey(window));
        long minutes = RunMinutes(window);
        if (minutes > 0) EconomyService.Instance.TrySpend(window, minutes, TimedRun.Closing(source, endUtc));
        SetRunMinutes(window, 0);
        Listeners.Notify(Changed, window);
    }

    static long Read(string prefix, GameResourceType window) => Config.Get(prefix + ResourceNames.Of(window), 0L);

    static void Write(string prefix, GameResourceType window, long value) =>
        Config.Set(prefix + ResourceNames.Of(window), Math.Max(value, 0), ConfigFlags.Synced);
}
