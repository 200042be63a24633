using Core.Analytics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Gameplay;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using Engine.Loop;

namespace Core.LiveOps.ProgressOffer;

/// <summary>
/// Coconut Savings: won levels reach the stages of a track, and one purchase makes all of them claimable. The first offer starts
/// at the unlock level, the later ones with a weekly window. An offer that is over stays until all that it owes is paid and shown.
/// </summary>
public sealed class ProgressOfferService : TimedRoundService<ProgressOfferService, ProgressOfferState>,
    ILiveOpsOffer, ILevelListener
{
    public const string Key = "progress_offer";
    public const string LogTag = "[ProgressOffer]", StateKey = "progress_offer_state";

    const string FirstSeenKey = "progress_offer_first_seen";
    const string LastAutoShowKey = "progress_offer_last_auto_show_ms";
    const string LastCompletedIdKey = "progress_offer_last_completed_id";
    const string LegacyIntroSeenKey = "progress_offer_first_intro_seen";
    const string WeeklyIdPrefix = "po_", FirstIdPrefix = "po_first_";

    readonly SavedState<ProgressOfferPurchases> m_purchases = new("progress_offer_purchases", LogTag);
    readonly ProgressOfferReports m_reports;
    readonly List<int> m_claimBuffer = [];

    [Authored] List<RewardConfigRevision> m_rewardConfigs = [];
    [Authored] int m_currentConfigVersion;

    IProgressOfferSchedule m_schedule = null!;
    ProgressOfferTrack? m_track;
    IReadOnlyList<ProgressOfferStageSnapshot>? m_trackSource;

    public ProgressOfferService() : base(Key, StateKey, LogTag) =>
        m_reports = new ProgressOfferReports(this);

    /// <summary>A bought offer that ends with fewer stages reached goes on with the next, so that nobody pays for nothing.</summary>
    [Authored] public int GuaranteedStages { get; private set; } = 1;

    public static string LastCompletedEventId
    {
        get => Config.Get(LastCompletedIdKey, "") ?? "";
        private set => Config.Set(LastCompletedIdKey, value, ConfigFlags.Synced);
    }

    /// <summary>The player has seen a first offer. Until then, each one that ends is followed by another first one.</summary>
    public static bool FirstInstanceConsumed => Config.Get(FirstSeenKey, false);

    public static long LastAutoShowMs => Config.Get(LastAutoShowKey, 0L);

    public override LiveOpsButtonId ButtonId => new("ProgressOffer", LiveOpsButtonGroup.PinnedOffer, 3);

    protected override bool IsSwitchedOn => ProgressOfferFeature.Enabled;

    protected override bool ShowsWhatItSettles => true;

    public override int UnlockLevel => ProgressOfferConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsSwitchedOn && !IsUnlocked;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    public bool IsFirstInstance => EventId.StartsWith(FirstIdPrefix, StringComparison.Ordinal);

    public long NextWindowStartMs => m_schedule.Resolve(NowMs).NextStartMs;

    public bool IsWaitingForNextStart => !HasActiveEvent && !HasPendingClaims && !CanJoin(m_schedule.Resolve(NowMs));

    public bool NeedsStartIntro => HasActiveEvent && !State.IntroShown;

    public bool NeedsDailyReshow =>
        ProgressOfferConfig.Settings.DailyReshowEnabled && IsUnlocked && FirstInstanceConsumed && !NeedsStartIntro && !IsPayer
        && !Purchased && ProgressOfferReshowRules.IsDue(
            NowMs, LastAutoShowMs, ProgressOfferConfig.DailyReshowCooldownMs, Time.Provider.LocalTimeZone);

    public static bool IsPayer => IAPService.Instance.History.HasEverPurchased;

    public bool ActiveVariantIsPayer => State.HasEvent ? State.PayerVariant : IsPayer;

    public bool Purchased => State.Purchased;

    public ProgressOfferStatus Status => (Purchased, CanWinMore: HasActiveEvent && !HasCompletedTrack) switch
    {
        (false, true) => ProgressOfferStatus.OnSale,
        (false, false) => ProgressOfferStatus.OnSaleComplete,
        (true, true) => ProgressOfferStatus.Running,
        (true, false) => HasEarnedPrice(State, Track) ? ProgressOfferStatus.Complete : ProgressOfferStatus.GoesOn,
    };

    /// <summary>Empty if the catalogue has no row for the offer.</summary>
    public string ProductId
    {
        get
        {
            var rows = ShopProductRegistrar.RowsOf(ShopOfferKind.Progress);
            return (rows.Find(row => row.ShowToPayersOnly == ActiveVariantIsPayer) ?? rows.FirstOrDefault())?.ProductId ?? "";
        }
    }

    /// <summary>The track of the current offer; without one, the track that the next would get.</summary>
    public ProgressOfferTrack Track
    {
        get
        {
            var source = State.Stages is { Count: > 0 }
                ? State.Stages
                : ProgressOfferConfig.Settings.GetStages(ActiveVariantIsPayer);
            if (m_track == null || source != m_trackSource)
                (m_track, m_trackSource) = (new ProgressOfferTrack(ProgressOfferConfig.BuildStages(source)), source);
            return m_track;
        }
    }

    public int Progress => State.Progress;

    public int MaxProgress => Track.MaxProgress;

    public ProgressOfferStage CurrentStage => Track.GetStage(Progress);

    public bool HasCompletedTrack => Progress >= MaxProgress;

    /// <summary>1 if the last won level counted, else 0.</summary>
    public int LastWinPoints { get; private set; }

    public bool HasPendingClaims => Purchased && GetClaimableStages().Count > 0;

    public bool HasPendingEndRewards => IsEnded && HasPendingClaims;

    public bool HasPendingReveal => State.HasEvent && State.PendingRevealStages.Count > 0;

    /// <summary>A bought offer is over and owes nothing, so that no reward tells the player of its end.</summary>
    public bool HasUnseenEnd =>
        IsEnded && State is { Purchased: true, SettledEventSent: false } && !HasPendingClaims && !HasPendingReveal;

    public bool AllStagesClaimed => State.HasEvent && State.ClaimedStages.Count >= Track.StageCount;

    public OfferContext AnalyticsContext =>
        new(FeatureKey, EventId, string.IsNullOrEmpty(State.PurchasedProductId) ? ProductId : State.PurchasedProductId);

    /// <summary>It is over, and owes nothing. The purchase that the store is working on may be this offer's.</summary>
    bool MakesRoom => IsUnlocked && IsEnded && !HasPendingClaims && !HasPendingReveal && !HasUnseenEnd
        && ProgressOfferConfig.Settings.AutoStart && !IAPService.Instance.IsPurchaseInFlight;

    /// <summary>A purchase pays nothing by itself, but goes on with this track if its offer is over by then.</summary>
    PurchaseGoods ShownTrack =>
        new() { Companions = [], Note = State is { HasEvent: true, Purchased: false } ? LenientJson.Write(State) : null };

    public static void SetFirstInstanceConsumed(bool value) => Config.Set(FirstSeenKey, value, ConfigFlags.Synced);

    public static void MarkAutoShown() => SetLastAutoShow(NowMs);

    public static void DebugResetAutoShowTimer() => SetLastAutoShow(0);

    public override void OnCreate()
    {
        var revision = GetConfigForVersion(m_currentConfigVersion);
        ProgressOfferConfig.SetBackup(revision?.NonPayer, revision?.Payer, m_currentConfigVersion);
        base.OnCreate();
        BackfillAnalytics();
        ShopProductRegistrar.Join(ShopOfferKind.Progress, _ => ShownTrack, delivery =>
        {
            OnPurchaseGranted(delivery);
            return true;
        });
    }

    public override double CalculatePriorityScore()
    {
        if (State.HasEvent) return LiveOpsButtonPriority.Score(StartMs, EndMs);
        var window = m_schedule.Resolve(NowMs);
        return LiveOpsButtonPriority.Score(window.StartMs, window.EndMs);
    }

    public void MarkStartIntroShown() => MarkIntroduced();

    public void DebugResetStartIntro()
    {
        State.IntroShown = false;
        Save();
    }

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level);

    public void OnLevelWon(int completedLevel)
    {
        LastWinPoints = 0;
        Tick();
        if (!IsFeatureEnabled || !HasActiveEvent) return;
        if (completedLevel >= UnlockLevel)
        {
            LastWinPoints = 1;
            State.Progress++;
            var reached = MintReachedStageGrantIds();
            Save();
            m_reports.Won(completedLevel, reached);
        }

        RaiseChanged();
    }

    public void ClaimStage(int index)
    {
        if (!IsFeatureEnabled || !Purchased || !GetClaimableStages().Contains(index)) return;
        GrantStage(index, isAutoClaim: false);
        TickAndNotify();
    }

    /// <summary>Pays what an offer that is over still owes, and keeps it to be shown.</summary>
    public bool CollectEndedStagesForReveal()
    {
        if (!IsFeatureEnabled || !HasPendingEndRewards) return false;
        PayForReveal();
        return true;
    }

    /// <summary>Pays what an offer that is over still owes, without showing it.</summary>
    public void ClaimPendingEndRewards()
    {
        if (!IsFeatureEnabled || !HasPendingEndRewards) return;
        GrantEndedStages();
        TickAndNotify();
    }

    public void ConsumeReveal()
    {
        if (!HasPendingReveal) return;
        State.PendingRevealStages.Clear();
        SaveTickAndNotify();
    }

    /// <summary>Reached and not yet claimed, whether bought or not. The next call overwrites the list.</summary>
    public IReadOnlyList<int> GetClaimableStages()
    {
        Track.GetClaimableStageIndices(Progress, State.ClaimedStages, m_claimBuffer);
        return m_claimBuffer;
    }

    public bool IsStageClaimed(int index) => State.ClaimedStages.Contains(index);

    public long TotalCoinReward() => Track.TotalCoins;

    public List<Reward> BuildPendingRevealRewards() => Track.BuildRewards(State.PendingRevealStages);

    public List<Reward> BuildPendingEndRewards() => HasPendingEndRewards ? Track.BuildRewards(GetClaimableStages()) : [];

    /// <summary>
    /// The purchase pays nothing by itself: it activates the offer that has sold it, which may be over. If that has gone, the stages
    /// that were reached are paid at once.
    /// </summary>
    public void OnPurchaseGranted(PurchaseDelivery delivery)
    {
        if (!RememberDelivery(delivery)) return;
        if (State.HasEvent && !Purchased && delivery.MayBelongTo(EventId))
        {
            Activate(delivery);
            return;
        }

        if (!delivery.IsRestore) m_reports.Refused(delivery, Purchased ? "already_purchased" : "no_active_instance");
        if (delivery.IsSimulated || delivery.Origin == PurchaseOrigin.Restore || delivery.GrantId == null) return;
        PayAfterwards(delivery);
        Tick();
    }

    /// <summary>Also marks the intro as seen.</summary>
    public void NotifyScreenOpened(OpenCause cause)
    {
        Tick();
        if (!IsFeatureEnabled || m_reports.IsScreenOpen) return;
        m_reports.ScreenOpened(cause);
        if (!NeedsStartIntro) return;
        if (IsFirstInstance) SetFirstInstanceConsumed(true);
        MarkStartIntroShown();
    }

    public void NotifyScreenClosed(bool animationFinished)
    {
        m_reports.ScreenClosed(animationFinished);
        if (!HasUnseenEnd) return;
        Expire();
        TickAndNotify();
    }

    public void NotifyResultsOpened()
    {
        if (IsFeatureEnabled) m_reports.ResultsOpened();
    }

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void RebuildSchedule()
    {
        m_schedule = ProgressOfferConfig.GetSchedule();
        TickAndNotify();
    }

    public void DebugResetEvent()
    {
        Conclude("expired", "cancelled");
        LastCompletedEventId = "";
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

    protected override void OnStateLoaded()
    {
        PendingClaimsSequence.ResetSessionFlag();
        m_schedule = ProgressOfferConfig.GetSchedule();
        m_purchases.Load();
        if (IsFirstInstance && Config.Get(LegacyIntroSeenKey, false)) State.IntroShown = true;
        if (!State.HasEvent || State.Stages != null) return;

        var revision = GetConfigForVersion(State.ConfigVersion);
        var asset = State.PayerVariant && revision?.Payer != null ? revision.Payer : revision?.NonPayer;
        State.Stages = ProgressOfferConfig.CopyStages(ProgressOfferSettings.Resolve(null, asset != null
            ? asset.Document : null).Stages);
        State.ContentVersion = State.ConfigVersion;
        Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(isMigrated);

    protected override int CountOwed() => Purchased ? GetClaimableStages().Count : 0;

    protected override void TickLifecycle()
    {
        if (IsEnded) ReportEnd();
        if (AllStagesClaimed && !HasPendingReveal) Conclude("completed", "all_steps_claimed");

        UseKeptPurchase();
        if (MakesRoom) Expire();
    }

    protected override void BeginDueRound()
    {
        if (State.HasEvent || !ProgressOfferConfig.Settings.AutoStart) return;
        long now = NowMs;
        var window = m_schedule.Resolve(now);
        if (!FirstInstanceConsumed) StartInstance(FirstIdPrefix, now, now + ProgressOfferConfig.FirstInstanceDurationMs);
        else if (CanJoin(window)) StartInstance(WeeklyIdPrefix, window.StartMs, window.EndMs);
    }

    protected override void SettleWhileOff() => PayForReveal();

    static void SetLastAutoShow(long ms) => Config.Set(LastAutoShowKey, ms, ConfigFlags.Synced);

    static bool CanJoin(ProgressOfferWindow window) =>
        window.Active && window.EndMs - NowMs >= ProgressOfferConfig.MinRemainingMs
        && !window.HasId(LastCompletedEventId, WeeklyIdPrefix);

    bool HasEarnedPrice(ProgressOfferState sold, ProgressOfferTrack track) =>
        track.CountReached(sold.Progress) >= Math.Min(GuaranteedStages, track.StageCount);

    void StartInstance(string idPrefix, long startMs, long endMs)
    {
        Begin(new ProgressOfferState
        {
            EventId = $"{idPrefix}{startMs}",
            StartMs = startMs,
            EndMs = endMs,
            PayerVariant = IsPayer,
            Stages = ProgressOfferConfig.CaptureStageSnapshot(IsPayer),
            ContentVersion = ProgressOfferConfig.Settings.ContentVersion,
            ConfigVersion = m_currentConfigVersion,
        });
        UseKeptPurchase();
    }

    void Expire()
    {
        if (!State.HasEvent) return;
        if (Status == ProgressOfferStatus.GoesOn)
        {
            KeepForNext(new PurchaseDelivery
            {
                ProductId = State.PurchasedProductId,
                PurchaseGuid = State.PurchaseGuid,
                GrantId = GrantIds.New(),
                Origin = PurchaseOrigin.Redelivery, // it has been reported as bought
                Goods = new PurchaseGoods { Note = LenientJson.Write(State) },
            });
        }
        else if (State is { Purchased: false, Progress: > 0 })
        {
            m_purchases.Value.RememberEnd(EventId, State.Progress);
            m_purchases.Save();
        }

        Conclude("expired", "expired");
    }

    void Conclude(string outcome, string settleReason)
    {
        if (!State.HasEvent) return;
        m_reports.Completed(outcome);
        if (!State.SettledEventSent)
        {
            State.SettledEventSent = true;
            Save();
            m_reports.Settled(settleReason);
        }

        LastCompletedEventId = EventId;
        State = new ProgressOfferState();
        Save();
    }

    RewardConfigRevision? GetConfigForVersion(int version) => AuthoredRevisions.Find(
        m_rewardConfigs, version, static revision => revision.NonPayer != null, $"{LogTag} No reward config");

    void BackfillAnalytics()
    {
        if (!IsFeatureEnabled || !State.HasEvent) return;
        bool lacksProduct = Purchased && string.IsNullOrEmpty(State.PurchasedProductId);
        if (lacksProduct) State.PurchasedProductId = ProductId;
        if (MintReachedStageGrantIds().Count > 0 || lacksProduct) Save();
    }

    void PayForReveal()
    {
        using (TimedRewards.DeferActivation())
        {
            State.PendingRevealStages.AddRange(GrantEndedStages());
            Save();
        }

        RaiseChanged();
    }

    /// <returns>The stages that had no grant id.</returns>
    List<int> MintReachedStageGrantIds()
    {
        List<int> minted = [.. GetClaimableStages().Where(index =>
            string.IsNullOrEmpty(State.StageGrantIds.GetValueOrDefault(index)))];
        foreach (int index in minted) State.StageGrantIds[index] = GrantIds.New();
        return minted;
    }

    int[] GrantEndedStages()
    {
        int[] owed = [.. GetClaimableStages()];
        foreach (int index in owed) GrantStage(index, isAutoClaim: true);
        return owed;
    }

    void GrantStage(int index, bool isAutoClaim)
    {
        MintReachedStageGrantIds();
        var (stage, grantId) = (Track.Stages[index], State.StageGrantIds[index]);
        var transaction = EconomyTransaction.For(EconomySources.Offer(FeatureKey), PaymentMethod.Iap)
            .WithSourceId(index).WithOffer(FeatureKey, EventId).WithPurchase(State.PurchaseGuid, State.PurchasedProductId)
            .WithGrant(grantId).WithAnnouncement(isAutoClaim ? AnnouncementSource.ResultClaim : AnnouncementSource.ProgressInstant);
        if (stage.Rewards.Count > 0) EconomyService.Instance.Grant(stage.Rewards, transaction);
        State.ClaimedStages.Add(index);
        Save();
        m_reports.Claimed(stage, isAutoClaim, grantId);
    }

    /// <returns>False for a repeated delivery.</returns>
    bool RememberDelivery(PurchaseDelivery delivery)
    {
        if (delivery.GrantId == null) return true;
        if (!m_purchases.Value.Remember(delivery.GrantId)) return false;
        m_purchases.Save();
        return true;
    }

    /// <summary>Pays what was reached in an offer that had gone before its purchase came.</summary>
    void PayAfterwards(PurchaseDelivery delivery)
    {
        using var deferral = TimedRewards.DeferActivation();
        if (delivery.Goods?.Note is { } note && LenientJson.Read<ProgressOfferState>(note) is { Stages.Count: > 0 } sold)
        {
            sold.Progress = Math.Max(sold.Progress, m_purchases.Value.EndOf(sold.EventId));
            var track = new ProgressOfferTrack(ProgressOfferConfig.BuildStages(sold.Stages));
            List<int> reached = [];
            track.GetClaimableStageIndices(sold.Progress, sold.ClaimedStages, reached);
            var rewards = track.BuildRewards(reached);
            if (rewards.Count > 0)
                EconomyService.Instance.Grant(rewards, ShopProductRegistrar.TransactionFor(delivery.ProductId, delivery));
            PaidUnseen.Add(rewards);
            sold.ClaimedStages.AddRange(reached);
            if (HasEarnedPrice(sold, track))
            {
                m_reports.Purchased(delivery, new OfferContext(FeatureKey, sold.EventId, delivery.ProductId), track, sold.Progress);
                return;
            }

            delivery.Goods = new PurchaseGoods { Note = LenientJson.Write(sold) };
        }

        KeepForNext(delivery);
    }

    void KeepForNext(PurchaseDelivery delivery)
    {
        m_purchases.Value.Kept.Add(delivery);
        m_purchases.Save();
    }

    void UseKeptPurchase()
    {
        // A purchase that the store is working on may be meant for the present offer.
        if (!HasActiveEvent || Purchased || IAPService.Instance.IsPurchaseInFlight) return;
        if (m_purchases.Value.Kept is not [{ } delivery, ..]) return;
        m_purchases.Value.Kept.RemoveAt(0);
        m_purchases.Save();
        if (delivery.Goods?.Note is { } track && LenientJson.Read<ProgressOfferState>(track) is { } sold)
        {
            State.Stages = sold.Stages;
            State.Progress += sold.Progress;
            State.ClaimedStages = sold.ClaimedStages;
            State.PayerVariant = sold.PayerVariant;
        }

        Activate(delivery);
    }

    void Activate(PurchaseDelivery delivery)
    {
        State.Purchased = true;
        State.PurchaseGuid = delivery.PurchaseGuid;
        State.PurchasedProductId = string.IsNullOrEmpty(delivery.ProductId) ? ProductId : delivery.ProductId;
        Save();
        m_reports.Purchased(delivery);
        RaiseChanged();
    }

    /// <summary>An offer that owes stages is settled now, any other when it is completed.</summary>
    void ReportEnd()
    {
        if (!State.ExpiredEventSent)
        {
            State.ExpiredEventSent = true;
            Save();
            m_reports.Expired();
        }

        if (State.SettledEventSent || !HasPendingClaims) return;
        State.SettledEventSent = true;
        Save();
        m_reports.SettledAtEnd();
    }
}
