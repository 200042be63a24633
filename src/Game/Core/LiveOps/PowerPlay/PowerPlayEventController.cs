using Core.Analytics.LiveOps;
using Engine.Loop;

namespace Core.LiveOps.PowerPlay;

/// <summary>
/// Boardwalk Buggies, the daily race. Each local day is a window in which the player may start sessions: for two hours, won levels
/// bring points against simulated rivals. This file holds the window.
/// </summary>
public sealed partial class PowerPlayEventController()
    : LiveOpsService<PowerPlayEventController, PowerPlayState>(Key, StateKey, LogTag)
{
    public const string Key = "power_play";
    public const string LogTag = "[PowerPlay]", StateKey = "power_play_state";

    /// <summary>The race's name in the menu's queue.</summary>
    public const string QueueKey = "PowerPlayEventController";

    const long MinuteMs = TimeSpan.MillisecondsPerMinute;

    static readonly LocalSchedule s_days = new(new FixedPeriodSchedule(TimeSpan.MillisecondsPerDay, cooldownMs: 0));

    readonly LiveOpsSettingsCache<PowerPlayBundleDto, PowerPlaySettings> m_settings =
        new(PowerPlayBundle.Document, PowerPlaySettings.Resolve);

    [Authored] PowerPlayConfig m_config = null!;

    public PowerPlaySettings Settings => m_settings.Get(m_config.Document);
    public override LiveOpsButtonId ButtonId => new("PowerPlay", LiveOpsButtonGroup.MultiplayerEvent, 17);
    public override bool IsFeatureEnabled => PowerPlayFeature.Enabled;
    public override int UnlockLevel => Settings.UnlockLevel;
    public override bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;
    public override bool HasActiveEvent => IsWindowLive || IsSessionLive || (IsOnCooldown && HasWindow && !IsWindowPastCutoff);

    /// <summary>
    /// The time until whatever the player is waiting for: the session's end, the next session, or the last chance to start one.
    /// </summary>
    public override long RemainingMs =>
        State.SessionActive ? SessionRemainingMs
        : HasResult ? 0
        : IsOnCooldown ? CooldownRemainingMs
        : IsWindowLive ? WindowJoinableRemainingMs : WindowRemainingMs;

    public bool HasWindow => State.HasWindow;
    public string? WindowId => State.WindowId;
    public long WindowEndMs => State.WindowEndMs;
    public bool HasJoinedWindow => HasWindow && State.JoinedWindow;
    public int WonSessionCount => State.WonSessionCount;
    public int MaxWinCount => Settings.MaxWinCount;
    public bool IsWindowLive => HasWindow && !IsWindowExpired && !IsWindowExhausted && !IsWindowPastCutoff;
    public long WindowJoinableEndMs => WindowEndMs - Settings.SessionCutoffMinutes * MinuteMs;

    public long StartPopupSuppressionRemainingMs => Math.Max(0, State.StartPopupSuppressionEndMs - NowMs);

    public bool NeedsStartPopup =>
        CanStartSession && StartPopupSuppressionRemainingMs == 0 && State.StartPopupShownSerial < State.StartPopupSerial;

    /// <summary>A flow shows a result; the next window waits for it.</summary>
    public bool IsPresenting { get; set; }

    static DateTime Today => Time.LocalNow.Date;
    static ProgressOfferWindow Day => s_days.Resolve(NowMs);
    bool UsesDebugWindow => m_config.DebugWindowMinutes > 0;
    bool IsWindowExpired => HasWindow && NowMs >= WindowEndMs;
    bool IsWindowExhausted => HasWindow && (State.WindowFinished || WonSessionCount >= MaxWinCount);
    bool IsWindowPastCutoff => HasWindow && !IsWindowExpired && WindowJoinableRemainingMs == 0;
    long WindowRemainingMs => Math.Max(0, WindowEndMs - NowMs);
    long WindowJoinableRemainingMs => Math.Max(0, WindowJoinableEndMs - NowMs);

    /// <summary>Ticks during levels too, where no menu button does.</summary>
    public override void OnUpdate() => Tick();

    public override double CalculatePriorityScore()
    {
        var (start, end) = HasWindow ? (State.WindowStartMs, WindowEndMs) : NextWindowSpan();
        return LiveOpsButtonPriority.Score(start, end);
    }

    public void AcknowledgeStartPopup()
    {
        if (!CanStartSession || State.StartPopupShownSerial >= State.StartPopupSerial) return;
        State.StartPopupShownSerial = State.StartPopupSerial;
        SaveAndNotify();
    }

    /// <summary>"Not now": a player who hasn't raced today is invited again after a while.</summary>
    public void SuppressStartPopup()
    {
        State.StartPopupSuppressionEndMs = NowMs + Settings.StartPopupSuppressionMinutes * MinuteMs;
        if (!State.JoinedWindow) State.StartPopupShownSerial = State.StartPopupSerial - 1;
        SaveAndNotify();
    }

    protected override void OnStateLoaded()
    {
        State.Bots.RemoveAll(static bot => bot == null);
        (IsResolveInterrupted, LastWinPoints) = (State.NeedsResolve && State.ResolvePresented, 0);
        if (State.Race != null || !(State.SessionActive || HasResult || State.ResolveRank > 0)) return;

        // An older version saved this session, before there was a remote document.
        State.Race = PowerPlaySettings.Resolve(null, m_config.Document).Race;
        Save();
    }

    protected override void TickLifecycle()
    {
        BackfillAnalyticsState();
        DiscardStateBelowUnlock();
        SettleSessionIfExpired();
        SendWindowCompletedIfDue();
        CompleteInterruptedResolve();
        EnsureActiveWindow();
    }

    static int DateKeyOf(DateTime day) => day.Year * 10_000 + day.Month * 100 + day.Day;

    (long Start, long End) NextWindowSpan() => UsesDebugWindow
        ? (NowMs, NowMs + m_config.DebugWindowMinutes * MinuteMs)
        : (Day.StartMs, Day.EndMs);

    /// <summary>A cloud save with a lower level may contain a day's state, which is discarded.</summary>
    void DiscardStateBelowUnlock()
    {
        if (IsUnlocked || !HasWindow || State.SessionActive || HasResult || State.ResolveRank > 0) return;
        Log.Message($"{LogTag} Discarding window {WindowId} carried over below the unlock level "
            + $"(level {PlayerLevel} < {UnlockLevel}) — nothing of it is presented.");
        DebugWipeState();
    }

    void EnsureActiveWindow()
    {
        if (!IsUnlocked || LiveOpsSessionPhase.HoldsWindowStart(QueueKey) || (LiveOpsSessionPhase.IsInitial && HasResult)) return;
        if (HasWindow && (IsSessionLive || !IsWindowExpired || IsOnCooldown || IsPresenting)) return;
        if (UsesDebugWindow || Day.IsAfter(State.WindowStartMs)) StartNewWindow();
    }

    void StartNewWindow()
    {
        State.WindowDateKey = DateKeyOf(Today);
        State.WindowId = $"pp_{State.WindowDateKey}";
        (State.WindowStartMs, State.WindowEndMs) = NextWindowSpan();
        State.Reset();
        State.StartPopupSerial++;
        (State.StartPopupSuppressionEndMs, State.AnalyticsStartSent) = (0, true);
        Save();
        LiveOpsAnalytics.Start(Context, StartParams);
        RaiseChanged();
    }
}
