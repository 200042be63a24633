using Core.Analytics.Offers;
using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>
/// Twin Buckets: on two days a week, rounds of a few hours, called shows, sell a pack that unlocks a free one. A show that was
/// bought stays on record until its free pack is paid and both have been shown.
/// </summary>
public sealed partial class OnePlusOneOfferService()
    : TimedRoundService<OnePlusOneOfferService, OnePlusOneOfferState>(Key, StateKey, LogTag)
{
    public const string Key = "one_plus_one_offer";
    public const string LogTag = "[OnePlusOneOffer]", StateKey = "one_plus_one_offer_state";

    readonly SavedState<OnePlusOneOfferWindowState> m_window = new("one_plus_one_offer_window_state", LogTag);

    [Authored] OnePlusOneOfferPackConfig m_packConfig = null!;

    OnePlusOneOfferSchedule? m_schedule;

    public override LiveOpsButtonId ButtonId => new("OnePlusOneOffer", LiveOpsButtonGroup.TimedOffer, 9);

    public override IEnumerable<string> SyncedKeys => [.. base.SyncedKeys, .. m_window.SyncedKeys];

    public override bool IsFeatureEnabled => OnePlusOneFeature.Enabled;

    public override int UnlockLevel => OnePlusOneOfferConfig.UnlockLevel;

    public override bool HasActiveEvent => RemainingMs > 0 && !State.Settled;

    public bool NeedsStartIntro => State.HasEvent && !State.Settled && !State.IntroShown;

    public OnePlusOneOfferWindow CurrentWindow => (m_schedule ??= OnePlusOneOfferConfig.GetSchedule()).Resolve(NowMs);

    public OnePlusOneOfferWindowState WindowState => m_window.Value;

    /// <summary>0 while a show is on record.</summary>
    public long NextStartMs =>
        State.HasEvent ? 0 : WindowState.NextOpportunityMs(CurrentWindow, NowMs, OnePlusOneOfferConfig.WindowRules);

    bool LedgerCountsShow => WindowState.Counts(State.Variant, State.WindowStartMs);

    public static ShopManifestEntry? FindManifestEntry(string? productId) =>
        ShopProductRegistrar.FindRow(productId) is { IsOnePlusOneOffer: true } row ? row : null;

    /// <summary>An offer that repeats never removes ads for good.</summary>
    public static List<ShopReward> BuildPaidPackage(ShopManifestEntry? entry)
    {
        var package = LiveOpsRewardDtos.Copy(entry?.Rewards.Where(static reward => reward.Amount > 0));
        if (entry is { RemovesAds: true, RemoveAdsMinutes: > 0 })
            package.Add(new ShopReward { Type = GameResourceType.TimedNoAds, Amount = entry.RemoveAdsMinutes });
        return package;
    }

    public override void OnCreate()
    {
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.OnePlusOne, delivery => OnPurchaseGranted(delivery), FindPinnedPaidPackage);
    }

    public override double CalculatePriorityScore() =>
        LiveOpsButtonPriority.Score(State.HasEvent ? State.EndMs - StartMs : OnePlusOneOfferConfig.WindowRules.CycleMs);

    protected override void OnStateLoaded()
    {
        m_window.Load();
        if (!State.HasEvent) return;
        if (State.ProductId.Length == 0) State.ProductId = m_packConfig.GetVariant(State.Variant)?.ProductId ?? "";
        if (!Purchased && State.PaidRewards.Count == 0)
        {
            State.PaidRewards = m_packConfig.LegacyPaidPackage(ProductId) ?? BuildPaidPackage(FindManifestEntry(ProductId));
            Save();
        }

        if (State.AnalyticsStartSent) return;
        State.AnalyticsStartSent = true;
        Save();
        OfferAnalytics.SendStarted(AnalyticsContext, LifecycleCustom.Add("migrated", true));
    }

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        if (IsEnded && !State.Settled)
        {
            if (ReportExpiredOnce(Purchased)) RaiseChanged();
            if (!CanClaimFree) SettleExpired(pendingRewardCount: 0);
        }

        if (State.HasEvent && State.Settled && !HasPendingReveal) ClearEvent();
        if (!State.HasEvent && OnePlusOneOfferConfig.AutoStart && !LiveOpsSessionPhase.IsInitial) EnsureActiveEvent();
    }

    protected override void SettleWhileOff()
    {
        if (!CanClaimFree) return;
        GrantFreePackage(byExpiry: true);
        ReportSettled("purchased", pendingRewardCount: 1, LifecycleCustom);
        RaiseChanged();
    }

    void EnsureActiveEvent()
    {
        var (now, window, rules) = (NowMs, CurrentWindow, OnePlusOneOfferConfig.WindowRules);
        if (WindowState.GetStartBlock(window, now, rules) != OnePlusOneOfferStartBlock.None) return;
        if (m_packConfig.GetVariant(window.Variant) is not { IsValid: true } variant) return;
        if (BuildPaidPackage(FindManifestEntry(variant.ProductId)) is not { Count: > 0 } paid) return;

        WindowState.RecordCycleStart(window);
        State = new OnePlusOneOfferState
        {
            EventId = $"opo_{now}",
            StartMs = now,
            EndMs = Math.Min(now + rules.CycleMs, window.EndMs),
            ProductId = variant.ProductId,
            Variant = window.Variant,
            WindowStartMs = window.StartMs,
            CycleIndex = WindowState.CyclesStarted,
            PaidRewards = paid,
            FreeRewards = LiveOpsRewardDtos.Copy(variant.FreeRewards.Where(static reward => reward.Amount > 0)),
            AnalyticsStartSent = true,
        };
        SaveWithLedger();
        OfferAnalytics.SendStarted(AnalyticsContext, LifecycleCustom);
        RaiseChanged();
    }

    void SettleExpired(int pendingRewardCount)
    {
        State.Settled = true;
        Save();
        ReportSettled("expired", pendingRewardCount, LifecycleCustom.Add("purchased", Purchased).Add("free_claimed", FreeClaimed));
        RaiseChanged();
    }

    /// <summary>The cooldown runs from here, not from the show's end.</summary>
    void ClearEvent()
    {
        if (LedgerCountsShow) WindowState.RecordCycleConcluded(Purchased, NowMs, OnePlusOneOfferConfig.WindowRules);
        State = new OnePlusOneOfferState();
        SaveWithLedger();
        RaiseChanged();
    }

    void SaveWithLedger()
    {
        using var step = GlobalSave.BeginStep();
        Save();
        m_window.Save();
    }

    void SaveWithLedgerAndTick()
    {
        SaveWithLedger();
        TickAndNotify();
    }
}
