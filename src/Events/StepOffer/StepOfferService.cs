using Core.Analytics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>
/// Diving Ladder: steps that are claimed strictly in order. An offer starts with its window, is settled when that ends or its last
/// step is claimed, and stays on record until its results are dealt with.
/// </summary>
public sealed class StepOfferService : PresentedRoundService<StepOfferService, StepOfferState>, ILiveOpsOffer
{
    public const string Key = "step_offer";
    public const string LogTag = "[StepOffer]", StateKey = "step_offer_state", AdPlacement = "videver_erado_step";

    const string AdVariantSeenKey = "step_offer_ad_variant_seen";

    [Authored] List<StepOfferLadderConfig> m_stepLadders = [], m_adStepLadders = [];
    [Authored] int m_currentConfigVersion, m_currentAdConfigVersion;

    readonly StepOfferWindows m_windows = new();
    readonly StepOfferReports m_reports;

    StepOfferLadders m_ladders = null!;

    /// <summary>The step whose video is showing, and the offer in which it began.</summary>
    (int Index, string EventId)? m_pendingAd;

    public StepOfferService() : base(Key, StateKey, LogTag) =>
        m_reports = new StepOfferReports(this);

    public override LiveOpsButtonId ButtonId => new("StepOffer", LiveOpsButtonGroup.PinnedOffer, 7);

    protected override bool IsSwitchedOn => StepOfferConfig.Enabled;

    public override int UnlockLevel => StepOfferConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsSwitchedOn && !IsUnlocked && !IsIaaPayer;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    /// <summary>The player has paid for a step, and time ran out before the free ones behind it were taken.</summary>
    public bool HasResultsToPresent =>
        HasUnseenResults && !IsDailyAdVariant && HasPurchasedAnIAPStep() && HasUnclaimedExpiredFreeSteps();

    public bool IsPayer => IAPService.Instance.History.HasEverPurchased;

    public bool IsIaaSegment => SegmentationService.Instance.UserCampaignType == "iaa";

    public bool IsIaaPayer => IsPayer && IsIaaSegment;

    public bool HasSeenAdVariant { get; private set; }

    public StepOfferVariant ResolvedVariant => TryResolveVariant(out var variant) ? variant : StepOfferVariant.Classic;

    public bool HasResolvedVariant => TryResolveVariant(out _);

    /// <summary>An offer on record keeps its variant, whatever the player would get now.</summary>
    public StepOfferVariant ActiveVariant => State.HasEvent ? State.Variant : ResolvedVariant;

    public bool IsDailyAdVariant => ActiveVariant == StepOfferVariant.DailyAd;

    public bool IsVariantDetermined => State.HasEvent || HasResolvedVariant;

    public bool IsPayerSuppressed => StepOfferConfig.DebugVariant < 0 && IsIaaPayer;

    public bool IsClassicSuppressed => !HasResolvedVariant && !IsPayerSuppressed;

    public bool IsScheduleWindowOpen => CurrentWindow(ActiveVariant).Active;

    public long NextWindowStartMs => CurrentWindow(ActiveVariant).NextStartMs;

    public string LastCompletedEventId => StepOfferWindows.LastIdOf(ActiveVariant);

    public bool IsWaitingForNextStart => !HasActiveEvent && !HasUnseenResults
        && !(TryResolveVariant(out var variant) && StepOfferWindows.CanJoin(variant, CurrentWindow(variant)));

    public StepOfferBundleDto LocalDocument => m_ladders.LocalDocument;

    /// <inheritdoc cref="StepOfferLadders.CurrentAdVersion"/>
    public int CurrentAdLadderVersion => m_ladders.CurrentAdVersion;

    /// <summary>The steps that the saved offer started with; without one, those that the next would get.</summary>
    public IReadOnlyList<StepOfferStepSnapshot> Steps =>
        State is { HasEvent: true, Steps: { } pinned } ? pinned : m_ladders.ForNewOffer(ActiveVariant, out _);

    public int StepCount => Steps.Count;

    public string OfferId
    {
        get
        {
            int version = State.ContentVersion;
            if (!State.HasEvent) m_ladders.ForNewOffer(ActiveVariant, out version);
            return $"{VariantName(ActiveVariant)}_v{version}";
        }
    }

    public OfferContext AnalyticsContext => new(FeatureKey, State.HasEvent ? EventId : null, OfferId);

    public OfferContext LastSettledContext => m_reports.LastSettledContext;

    public OpenCause LastOpenCause { get; private set; }

    public string GateDetails =>
        $" waitingForWindow={IsWaitingForNextStart} hasUnseenResults={HasUnseenResults} inResultsFlow={IsResultsFlowInProgress}";

    public static string VariantName(StepOfferVariant variant) => variant == StepOfferVariant.DailyAd ? "daily_ad" : "classic";

    public override void OnCreate()
    {
        StepOfferConfig.LocalDocumentSource = () => LocalDocument;
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.Step, GoodsOf, TakePurchase);
    }

    public override void OnLateCreate()
    {
        IAPService.Instance.Purchased += _ => TickAndNotify();
        SegmentationService.Instance.SegmentChanged += _ => TickAndNotify();
        base.OnLateCreate();
    }

    public override double CalculatePriorityScore()
    {
        if (State.HasEvent) return LiveOpsButtonPriority.Score(m_windows.StartOf(State), EndMs);
        var window = CurrentWindow(ActiveVariant);
        return LiveOpsButtonPriority.Score(window.StartMs, window.EndMs);
    }

    /// <returns>Whether the offer was settled now, because all its steps are claimed.</returns>
    public bool TryFinalizeOffer()
    {
        if (!IsUnsettled || !AreAllStepsClaimed()) return false;
        SettleEvent(expired: false);
        return true;
    }

    /// <summary>Clears a settled offer, and starts the next if its window is open.</summary>
    public void StartNextEvent(bool skipNextIntro)
    {
        if (!IsFeatureEnabled) return;
        if (HasUnseenResults)
        {
            ClearEvent();
            Tick();
            if (skipNextIntro) MarkIntroduced();
        }

        RaiseChanged();
    }

    public void AcknowledgeResults()
    {
        FinishEvent();
        StartNextEvent(skipNextIntro: false);
    }

    /// <summary>A settled offer that owes nothing goes without a screen.</summary>
    public void AcknowledgeEmptyResults()
    {
        // The game may have ended between the last claim and the end of its climb.
        TryFinalizeOffer();
        if (HasUnseenResults && !HasResultsToPresent) AcknowledgeResults();
    }

    public void NotifyScreenClosed()
    {
        if (IsEnded) Tick();
    }

    /// <summary>A remote window may have arrived meanwhile.</summary>
    public override void OnFocus(bool hasFocus)
    {
        if (hasFocus) m_windows.Forget();
        base.OnFocus(hasFocus);
    }

    /// <summary>A player who has seen the ladder of videos is never moved back to the classic one.</summary>
    public void MarkAdVariantSeen()
    {
        if (!HasSeenAdVariant && IsFeatureEnabled && State.HasEvent && IsDailyAdVariant) SetAdVariantSeen(true);
    }

    public int GetEffectiveProgress() => State.HasEvent ? Math.Clamp(State.Progress, 0, StepCount) : 0;

    /// <summary>-1 when all are claimed.</summary>
    public int GetCurrentStepIndex() => GetEffectiveProgress() is var progress && progress < StepCount ? progress : -1;

    public bool IsStepClaimed(int index) => index >= 0 && index < GetEffectiveProgress();

    public bool AreAllStepsClaimed() => StepCount > 0 && GetEffectiveProgress() >= StepCount;

    public StepOfferEntryState GetEntryState(int index) => IsStepClaimed(index) ? StepOfferEntryState.Claimed
        : index == GetCurrentStepIndex() ? StepOfferEntryState.Active : StepOfferEntryState.Locked;

    public StepOfferRewardKind GetStepKind(int index) => StepAt(index)?.Kind ?? StepOfferRewardKind.Free;

    public IReadOnlyList<ShopReward> GetStepRewards(int index)
    {
        if (StepAt(index) is { } step) return step.Rewards;
        Log.Warning($"{LogTag} invalid step index {index}");
        return [];
    }

    public string GetStepProductId(int index) => StepAt(index)?.ProductId ?? "";

    public int FindStepIndexByProductId(string? productId) => Steps.ToList().FindIndex(step => step.Sells(productId));

    public float GetStepFallbackPriceUSD(int index) =>
        StepOfferConfig.FindStepManifestEntry(GetStepProductId(index))?.PriceUSD ?? 0;

    public bool HasPurchasedAnIAPStep()
    {
        for (int i = GetEffectiveProgress() - 1; i >= 0; i--)
        {
            if (Steps[i].Kind == StepOfferRewardKind.IAP) return true;
        }

        return false;
    }

    public bool HasUnclaimedExpiredFreeSteps() => IsEnded && ClaimableFreeTailCount() > 0;

    public bool IsStepPreGranted(int index) => State.PreGrantedSteps.Contains(index);

    public string? GetStepGrantId(int index) => State.StepGrantIds.ElementAtOrDefault(index);

    public void ClaimFreeStep(int index, bool isAutoClaim)
    {
        if (IsFeatureEnabled && ValidateClaimable(index, StepOfferRewardKind.Free)) GrantFreeStep(index, isAutoClaim);
    }

    /// <returns>Whether the video may be shown. It then pays even if the window closes meanwhile.</returns>
    public bool BeginAdStep(int index)
    {
        if (!CanWatch(index, "requested after the window closed — no ad shown.")) return false;
        m_pendingAd = (index, EventId);
        return true;
    }

    public void CancelAdStep(int index)
    {
        if (m_pendingAd?.Index == index) m_pendingAd = null;
    }

    public bool ClaimAdStep(int index)
    {
        bool canClaim = m_pendingAd?.Index == index
            ? TakePendingAd(index) : CanWatch(index, "finished after the window closed — nothing granted.");
        if (!canClaim) return false;
        GrantStepRewards(index, TransactionFor(index, PaymentMethod.Ad), (items, grantId) =>
            m_reports.ClaimedByAd(index, items, grantId));
        return true;
    }

    /// <summary>Only marks the step. The shop pays it, and the free ones behind it if this ladder doesn't hand them out.</summary>
    /// <returns>Whether the purchase has claimed a step of this ladder, now or before.</returns>
    public bool OnStepPurchaseGranted(string? productId, PurchaseDelivery? delivery)
    {
        delivery ??= SimulatedDelivery(productId);
        int index = FindStepIndexByProductId(productId);
        if (index >= 0 && delivery.MayBelongTo(EventId)) return ClaimIAPStep(index, delivery);
        m_reports.Refused(delivery, productId, "no_matching_step");
        return false;
    }

    public bool ClaimIAPStep(int index, PurchaseDelivery? delivery)
    {
        delivery ??= SimulatedDelivery(GetStepProductId(index));
        string productId = delivery.ProductId ?? GetStepProductId(index);
        if (delivery.GrantId != null && IsStepClaimed(index) && GetStepGrantId(index) == delivery.GrantId)
        {
            Log.Message($"{LogTag} step {index} was already granted for '{productId}' (grant {delivery.GrantId}); nothing to do.");
            return true;
        }

        if (!ValidateClaimable(index, StepOfferRewardKind.IAP, out string? refusal))
        {
            m_reports.Refused(delivery, productId, refusal);
            return false;
        }

        string grantId = delivery.GrantId ?? GrantIdForClaim(index);
        State.PurchaseGuid = delivery.PurchaseGuid ?? State.PurchaseGuid;
        MoveOn(index, grantId);
        if (!delivery.IsRestore)
        {
            var items = OfferItems.FromShopRewards(GetStepRewards(index));
            m_reports.Purchased(index, delivery, items);
            m_reports.Claimed(index, items, isAutoClaim: false, grantId);
        }

        m_reports.StepReached();
        RaiseChanged();
        return true;
    }

    public string StepTypeOf(int index) => GetStepKind(index) == StepOfferRewardKind.IAP ? "paid" : "free";

    public OfferCustomParams ProgressCustom() => m_reports.ProgressCustom();

    public void NotifyScreenOpened(OpenCause openCause) => LastOpenCause = openCause;

    public void NotifyResultsOpened() => m_reports.ResultsOpened();

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void DebugResetEvent()
    {
        if (IsUnsettled) m_reports.Settled("cancelled", pendingRewardCount: 0);
        ClearEvent();
        foreach (var variant in Enum.GetValues<StepOfferVariant>()) StepOfferWindows.SetLastId(variant, "");
        m_windows.Forget();
        TickAndNotify();
    }

    public void DebugResetAdVariantSeen()
    {
        SetAdVariantSeen(false);
        TickAndNotify();
    }

    public void DebugRefresh() => TickAndNotify();

    public override void Validate() => ValidateStepProducts();

    /// <inheritdoc cref="StepOfferProductCheck"/>
    public void ValidateStepProducts() => StepOfferProductCheck.Run(m_stepLadders, m_adStepLadders);

    protected override void OnStateLoaded()
    {
        (m_pendingAd, m_ladders) =
            (null, new StepOfferLadders(m_stepLadders, m_currentConfigVersion, m_adStepLadders, m_currentAdConfigVersion));
        m_windows.Forget();
        HasSeenAdVariant = Config.Get(AdVariantSeenKey, false);
        if (!State.HasEvent) return;
        if (State.Steps != null) State.Steps = StepOfferStepSnapshot.CopyLadder(State.Steps);
        else
        {
            m_ladders.Complete(State);
            Save();
        }

        if (!State.Settled && MintCurrentGrantId()) Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(isMigrated);

    protected override int CountOwed() => HasPurchasedAnIAPStep() ? ClaimableFreeTailCount() : 0;

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        if (IsEnded && !State.Settled) SettleEvent(expired: true);
    }

    protected override void BeginDueRound()
    {
        if (State.HasEvent || !TryResolveVariant(out var variant)) return;
        if (StepCount == 0 || !StepOfferConfig.Settings.AutoStart) return;
        var window = CurrentWindow(variant);
        if (StepOfferWindows.CanJoin(variant, window)) StartNewEvent(variant, window);
    }

    /// <summary>The free steps behind a bought one belong to the buyer.</summary>
    protected override void SettleWhileOff()
    {
        while (HasPurchasedAnIAPStep() && ClaimableFreeTailCount() > 0)
            GrantFreeStep(GetCurrentStepIndex(), isAutoClaim: true);
    }

    /// <summary>What the card of a bought step shows, and the free steps that follow it.</summary>
    PurchaseGoods? GoodsOf(string productId)
    {
        int index = FindStepIndexByProductId(productId);
        if (index < 0) return null;
        var companions = Steps.Skip(index + 1).TakeWhile(static step => step.Kind == StepOfferRewardKind.Free);
        return ShopProductRegistrar.GoodsOf(Steps[index].Rewards, companions.SelectMany(static step => step.Rewards));
    }

    /// <summary>The ladder shows the step for whose payment it waits. What is paid later is revealed like any other purchase.</summary>
    bool TakePurchase(PurchaseDelivery delivery)
    {
        if (!OnStepPurchaseGranted(delivery.ProductId, delivery)) return false;
        if (!StepOfferScreen.IsClaiming) PaidUnseen.Add(ShopProductRegistrar.FromRecord(delivery.Goods?.Shown));
        return true;
    }

    void StartNewEvent(StepOfferVariant variant, ProgressOfferWindow window)
    {
        bool isDaily = variant == StepOfferVariant.DailyAd;
        var ladder = m_ladders.ForNewOffer(variant, out int version);
        State = new StepOfferState
        {
            EventId = StepOfferWindows.IdOf(variant, window),
            StartMs = NowMs,
            WindowStartMs = window.StartMs,
            EndMs = window.EndMs,
            Variant = variant,
            IntroShown = isDaily && !StepOfferConfig.Settings.AdIntroEnabled,
            Steps = StepOfferStepSnapshot.CopyLadder(ladder),
            ContentVersion = version,
            ConfigVersion = isDaily ? version : Math.Max(0, m_currentConfigVersion),
        };
        MintCurrentGrantId();
        Begin(State);
    }

    void SettleEvent(bool expired)
    {
        bool reportsExpiry = expired && !State.ExpiredEventSent;
        State.ExpiredEventSent |= expired;
        State.Settled = true;
        Save();
        if (reportsExpiry) m_reports.Expired();
        m_reports.Settled(
            expired ? "expired" : "all_steps_claimed", expired && HasPurchasedAnIAPStep() ? ClaimableFreeTailCount() : 0);
        RaiseChanged();
    }

    void ClearEvent()
    {
        using (PaidUnseen.AddAllGiven()) SettleWhileOff();
        if (State.HasEvent) StepOfferWindows.SetLastId(State.Variant, EventId);
        State = new StepOfferState();
        Save();
    }

    bool TryResolveVariant(out StepOfferVariant variant)
    {
        int forced = StepOfferConfig.DebugVariant;
        bool isDaily = forced >= 0 ? forced == (int)StepOfferVariant.DailyAd : StepOfferConfig.AdVariantEnabled;
        variant = isDaily ? StepOfferVariant.DailyAd : StepOfferVariant.Classic;
        return forced >= 0 || (!IsIaaPayer && (isDaily || !HasSeenAdVariant));
    }

    void SetAdVariantSeen(bool isSeen)
    {
        HasSeenAdVariant = isSeen;
        Config.Set(AdVariantSeenKey, isSeen, ConfigFlags.Synced);
    }

    ProgressOfferWindow CurrentWindow(StepOfferVariant variant) => m_windows.At(variant, NowMs);

    StepOfferStepSnapshot? StepAt(int index) => index >= 0 && index < StepCount ? Steps[index] : null;

    /// <summary>The free steps with rewards between the player and the next step that costs something.</summary>
    int ClaimableFreeTailCount()
    {
        int count = 0;
        for (int i = GetEffectiveProgress(); State.HasEvent && StepAt(i) is { Kind: StepOfferRewardKind.Free } step; i++)
        {
            if (step.Rewards.Count > 0) count++;
        }

        return count;
    }

    /// <returns>False if the current step has a grant id already, or there is no such step.</returns>
    bool MintCurrentGrantId()
    {
        int index = GetCurrentStepIndex();
        if (index < 0 || !string.IsNullOrEmpty(GetStepGrantId(index))) return false;
        SetStepGrantId(index, GrantIds.New());
        return true;
    }

    void SetStepGrantId(int index, string? grantId)
    {
        while (State.StepGrantIds.Count <= index) State.StepGrantIds.Add(null);
        State.StepGrantIds[index] = grantId;
    }

    void GrantFreeStep(int index, bool isAutoClaim) =>
        GrantStepRewards(index, TransactionFor(index, PaymentMethod.Free), (items, grantId) =>
            m_reports.Claimed(index, items, isAutoClaim, grantId));

    bool CanWatch(int index, string ifClosed)
    {
        if (!IsFeatureEnabled || !ValidateClaimable(index, StepOfferRewardKind.Ad)) return false;
        if (!HasActiveEvent) Log.Warning($"{LogTag} ad step {index} {ifClosed}");
        return HasActiveEvent;
    }

    bool TakePendingAd(int index)
    {
        bool isSameOffer = m_pendingAd?.EventId == EventId;
        m_pendingAd = null;
        if (!isSameOffer) Log.Warning($"{LogTag} ad step {index} finished after its run rolled over — nothing granted.");
        return isSameOffer && ValidateClaimable(index, StepOfferRewardKind.Ad);
    }

    bool ValidateClaimable(int index, StepOfferRewardKind expectedKind) => ValidateClaimable(index, expectedKind, out _);

    bool ValidateClaimable(int index, StepOfferRewardKind expectedKind, out string? refusal)
    {
        int current = GetCurrentStepIndex();
        (refusal, string? warning) =
            StepAt(index) is not { } step ? ("invalid_index", $"invalid step index {index}")
            : index != current ? ("out_of_order", $"tried to claim step {index} out of order (current is {current})")
            : step.Kind != expectedKind ? ("wrong_step_kind", $"step {index} is {step.Kind}, expected {expectedKind}")
            : !State.HasEvent ? ("no_active_instance", $"tried to claim step {index} with no offer on record")
            : default((string?, string?));
        if (warning != null) Log.Warning($"{LogTag} {warning}");
        return refusal == null;
    }

    EconomyTransaction TransactionFor(int index, PaymentMethod payment) => EconomyTransaction.For(FeatureKey, payment)
        .WithSourceId(index).WithOffer(FeatureKey, EventId).WithGrant(GrantIdForClaim(index));

    string GrantIdForClaim(int index) => GetStepGrantId(index) is { Length: > 0 } stored ? stored : GrantIds.New();

    /// <summary>Pays the current step and moves the ladder on.</summary>
    /// <param name="reportClaim">Gets the step's rewards and its grant id.</param>
    void GrantStepRewards(int index, EconomyTransaction transaction, Action<OfferItems, string?> reportClaim)
    {
        var rewards = Reward.ToRewards(GetStepRewards(index));
        bool pays = !IsStepPreGranted(index);
        if (pays && rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
        MoveOn(index, transaction.GrantId);
        if (pays) reportClaim(OfferItems.FromRewards(rewards), transaction.GrantId);
        m_reports.StepReached();
        RaiseChanged();
    }

    void MoveOn(int claimedIndex, string? grantId)
    {
        State.Progress = claimedIndex + 1;
        SetStepGrantId(claimedIndex, grantId);
        MintCurrentGrantId();
        Save();
    }

    PurchaseDelivery SimulatedDelivery(string? productId) => PurchaseDelivery.Simulated(productId, FeatureKey, EventId, OfferId);
}

/// <summary>Which ladder a player gets.</summary>
public enum StepOfferVariant
{
    /// <summary>Weekly, with free and bought steps.</summary>
    Classic = 0,

    /// <summary>One for each local day, with a video for every step.</summary>
    DailyAd = 1,
}
