using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ProgressOffer;

/// <summary>
/// Coconut Savings: won levels reach the stages of a track, and one purchase makes all of them claimable. The first offer starts
/// at the unlock level, the later ones with a weekly window. An offer that is over stays until all that it owes is paid and shown.
/// </summary>
public sealed partial class ProgressOfferService()
    : TimedRoundService<ProgressOfferService, ProgressOfferState>(Key, StateKey, LogTag)
{
    public const string Key = "progress_offer";
    public const string LogTag = "[ProgressOffer]", StateKey = "progress_offer_state";

    const string FirstSeenKey = "progress_offer_first_seen";
    const string LastAutoShowKey = "progress_offer_last_auto_show_ms";
    const string WeeklyIdPrefix = "po_", FirstIdPrefix = "po_first_";

    /// <summary>A first offer has no window, and a weekly one may follow at once.</summary>
    const long BeforeAllWindows = 1;

    static readonly LastWindow s_lastWindow = new("progress_offer_last_completed_id", WeeklyIdPrefix);

    IProgressOfferSchedule m_schedule = null!;

    public static string LastCompletedEventId => s_lastWindow.Id;

    /// <summary>The player has seen a first offer. Until then, each one that ends is followed by another first one.</summary>
    public static bool FirstInstanceConsumed => Config.Get(FirstSeenKey, false);

    public static long LastAutoShowMs => Config.Get(LastAutoShowKey, 0L);

    public override LiveOpsButtonId ButtonId => new("ProgressOffer", LiveOpsButtonGroup.PinnedOffer, 3);

    public override IEnumerable<string> SyncedKeys =>
    [
        .. base.SyncedKeys, .. m_purchases.SyncedKeys, .. s_lastWindow.SyncedKeys,
        FirstSeenKey, LastAutoShowKey, LegacyIntroSeenKey,
    ];

    public override bool IsFeatureEnabled => ProgressOfferFeature.Enabled;

    public override int UnlockLevel => ProgressOfferConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    public bool IsFirstInstance => EventId.StartsWith(FirstIdPrefix, StringComparison.Ordinal);

    public long NextWindowStartMs => m_schedule.Resolve(NowMs).NextStartMs;

    public bool IsWaitingForNextStart => !HasActiveEvent && !HasPendingClaims && !CanJoin(m_schedule.Resolve(NowMs));

    public bool NeedsStartIntro => HasActiveEvent && !State.IntroSeen;

    public bool NeedsDailyReshow =>
        ProgressOfferConfig.Settings.DailyReshowEnabled && IsUnlocked && FirstInstanceConsumed && !NeedsStartIntro && !IsPayer
        && !Purchased && ProgressOfferReshowRules.IsDue(
            NowMs, LastAutoShowMs, ProgressOfferConfig.DailyReshowCooldownMs, Engine.Loop.Time.Provider.LocalTimeZone);

    public static void SetFirstInstanceConsumed(bool value) => Config.Set(FirstSeenKey, value, ConfigFlags.Synced);

    public static void MarkAutoShown() => SetLastAutoShow(NowMs);

    public static void DebugResetAutoShowTimer() => SetLastAutoShow(0);

    public override void OnCreate()
    {
        var revision = GetConfigForVersion(m_currentConfigVersion);
        ProgressOfferConfig.SetBackup(revision?.NonPayer, revision?.Payer, m_currentConfigVersion);
        base.OnCreate();
        BackfillAnalytics();
        ShopProductRegistrar.Join(ShopOfferKind.Progress, OnPurchaseGranted);
    }

    public override double CalculatePriorityScore()
    {
        if (State.HasEvent) return LiveOpsButtonPriority.Score(StartMs, EndMs);
        var window = m_schedule.Resolve(NowMs);
        return LiveOpsButtonPriority.Score(window.StartMs, window.EndMs);
    }

    public void MarkStartIntroShown() => SetIntroSeen(true);

    public void DebugResetStartIntro() => SetIntroSeen(false);

    public void RebuildSchedule()
    {
        m_schedule = ProgressOfferConfig.GetSchedule();
        TickAndNotify();
    }

    public void DebugResetEvent()
    {
        Conclude("expired", "cancelled");
        s_lastWindow.Forget();
        RebuildSchedule();
    }

    public override void DebugEndEventNow()
    {
        if (!State.HasEvent) return;
        Conclude("expired", "cancelled");
        TickAndNotify();
    }

    public void DebugExpireNow()
    {
        if (!HasActiveEvent) return;
        State.EndMs = NowMs;
        SaveTickAndNotify();
    }

    protected override void TickLifecycle()
    {
        if (IsEnded && !State.ExpiredEventSent) ReportExpired();
        if (AllStagesClaimed && !HasPendingReveal) Conclude("completed", "all_steps_claimed");

        EnsureActiveEvent();
    }

    protected override void SettleWhileOff()
    {
        if (HasPendingClaims) PayForReveal();
    }

    static void SetLastAutoShow(long ms)
    {
        Config.Set(LastAutoShowKey, ms, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }

    static bool CanJoin(ProgressOfferWindow window) =>
        window.Active && window.EndMs - NowMs >= ProgressOfferConfig.MinRemainingMs && !s_lastWindow.Covers(window);

    void EnsureActiveEvent()
    {
        if (!IsUnlocked || HasActiveEvent || HasPendingClaims || HasPendingReveal || !ProgressOfferConfig.Settings.AutoStart)
            return;

        // The purchase that the store is working on may be this offer's.
        if (State.HasEvent && IAPService.Instance.IsPurchaseInFlight) return;
        Conclude("expired", "expired");
        if (LiveOpsSessionPhase.IsInitial) return;

        long now = NowMs;
        if (!FirstInstanceConsumed) StartInstance(FirstIdPrefix, now, now + ProgressOfferConfig.FirstInstanceDurationMs);
        else if (m_schedule.Resolve(now) is var window && CanJoin(window)) StartInstance(WeeklyIdPrefix, window.StartMs,
            window.EndMs);
    }

    void StartInstance(string idPrefix, long startMs, long endMs)
    {
        SetState(new ProgressOfferState
        {
            EventId = $"{idPrefix}{startMs}",
            StartMs = startMs,
            EndMs = endMs,
            PayerVariant = IsPayer,
            Stages = ProgressOfferConfig.CaptureStageSnapshot(IsPayer),
            ContentVersion = ProgressOfferConfig.Settings.ContentVersion,
            ConfigVersion = m_currentConfigVersion,
            AnalyticsStartSent = true,
        });
        ReportStarted(migrated: false);
        UseKeptPurchase();
    }

    void Conclude(string outcome, string settleReason)
    {
        if (!State.HasEvent) return;
        ReportCompleted(outcome, settleReason);
        s_lastWindow.Set(EventId, IsFirstInstance ? BeforeAllWindows : StartMs);
        SetState(new ProgressOfferState());
    }

    void SetState(ProgressOfferState state)
    {
        (State, m_track) = (state, null);
        Save();
    }

    void SetIntroSeen(bool isSeen)
    {
        if (!State.HasEvent || State.IntroSeen == isSeen) return;
        State.IntroSeen = isSeen;
        Save();
    }
}
