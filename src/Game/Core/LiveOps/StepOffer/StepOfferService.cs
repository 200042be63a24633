using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>
/// Diving Ladder: steps that are claimed strictly in order. An offer starts with its window, is settled when that ends or its last
/// step is claimed, and stays on record until its results are dealt with.
/// </summary>
public sealed partial class StepOfferService()
    : PresentedRoundService<StepOfferService, StepOfferState>(Key, StateKey, LogTag)
{
    public const string Key = "step_offer";
    public const string LogTag = "[StepOffer]", StateKey = "step_offer_state", AdPlacement = "videver_erado_step";

    public override LiveOpsButtonId ButtonId => new("StepOffer", LiveOpsButtonGroup.PinnedOffer, 7);

    public override IEnumerable<string> SyncedKeys =>
        [.. base.SyncedKeys, AdVariantSeenKey, .. s_lastWindow.SyncedKeys, .. s_lastAdWindow.SyncedKeys];

    public override bool IsFeatureEnabled => StepOfferConfig.Enabled;

    public override int UnlockLevel => StepOfferConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsFeatureEnabled && !IsUnlocked && !IsIaaPayer;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : -1;

    /// <summary>The player has paid for a step, and time ran out before the free ones behind it were taken.</summary>
    public bool HasResultsToPresent =>
        HasUnseenResults && !IsDailyAdVariant && HasPurchasedAnIAPStep() && HasUnclaimedExpiredFreeSteps();

    public override void OnCreate()
    {
        StepOfferConfig.LocalDocumentSource = () => LocalDocument;
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.Step, delivery => OnStepPurchaseGranted(delivery.ProductId, delivery));
    }

    public override void OnLateCreate()
    {
        IAPService.Instance.Purchased += _ => TickAndNotify();
        SegmentationService.Instance.SegmentChanged += _ => TickAndNotify();
        base.OnLateCreate();
    }

    public override double CalculatePriorityScore()
    {
        if (State.HasEvent) return LiveOpsButtonPriority.Score(RunWindowStartMs(), EndMs);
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
            EnsureActiveEvent(skipNextIntro);
        }
        else if (State.ResultsFlowInProgress)
        {
            State.ResultsFlowInProgress = false;
            Save();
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

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        if (IsEnded && !State.Settled) SettleEvent(expired: true);
        EnsureActiveEvent(introAlreadyShown: false);
    }

    /// <summary>The free steps behind a bought one belong to it.</summary>
    protected override void SettleWhileOff()
    {
        while (HasPurchasedAnIAPStep() && ClaimableFreeTailCount() > 0) GrantFreeStep(GetCurrentStepIndex(), isAutoClaim: true);
    }

    void EnsureActiveEvent(bool introAlreadyShown)
    {
        if (!IsUnlocked || State.HasEvent || !TryResolveVariant(out var variant)) return;
        if (StepCount == 0 || !StepOfferConfig.Settings.AutoStart) return;
        var window = CurrentWindow(variant);
        if (CanJoin(variant, window) && !LiveOpsSessionPhase.IsInitial) StartNewEvent(variant, window, introAlreadyShown);
    }

    void StartNewEvent(StepOfferVariant variant, ProgressOfferWindow window, bool introAlreadyShown)
    {
        bool isDaily = variant == StepOfferVariant.DailyAd;
        var ladder = EffectiveLadder(variant, out int version);
        State = new StepOfferState
        {
            EventId = ScheduledWindowId(variant, window),
            StartMs = NowMs,
            WindowStartMs = window.StartMs,
            EndMs = window.EndMs,
            Variant = variant,
            IntroShown = introAlreadyShown || (isDaily && !StepOfferConfig.Settings.AdIntroEnabled),
            Steps = StepOfferStepSnapshot.CopyLadder(ladder),
            ContentVersion = version,
            ConfigVersion = isDaily ? version : Math.Max(0, m_currentConfigVersion),
            AnalyticsStartSent = true,
        };
        MintCurrentGrantId();
        Save();
        SendInstanceStarted(migrated: false);
        RaiseChanged();
    }

    void SettleEvent(bool expired)
    {
        bool reportsExpiry = expired && !State.ExpiredEventSent;
        State.ExpiredEventSent |= expired;
        State.Settled = true;
        Save();
        if (reportsExpiry) SendExpired();
        SendSettled(expired ? "expired" : "all_steps_claimed", expired && HasPurchasedAnIAPStep() ? ClaimableFreeTailCount() : 0);
        RaiseChanged();
    }

    void ClearEvent()
    {
        using var step = GlobalSave.BeginStep();
        if (State.HasEvent) LastWindowOf(State.Variant).Set(EventId, RunWindowStartMs());
        State = new StepOfferState();
        Save();
    }
}

/// <summary>Which ladder a player gets.</summary>
public enum StepOfferVariant
{
    /// <summary>Weekly, with free and bought steps.</summary>
    Classic = 0,

    /// <summary>One for each local day, with a video for every step.</summary>
    DailyAd = 1,
}
