using System.Numerics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using Core.Texts;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.Animation;
using Foundation.Feedbacks;

namespace Core.LiveOps.StepOffer;

/// <summary>The ladder: the current step at the top, and the next ones below it.</summary>
public sealed class StepOfferScreen : LiveOpsPopup<StepOfferService>
{
    /// <summary>Entry i is in slot i; inactive entries are free.</summary>
    [Authored] List<StepOfferStepEntryView> m_entryPool = [];

    [Authored] List<SceneObject> m_slotAnchors = [];
    [Authored] Tooltip m_tooltip = null!;
    [Authored] Animator m_animator = null!;
    [Authored] string m_climbAnimationState = "Stepoffer_Climb";
    [Authored] float m_climbActionEndNormalizedTime = 0.6f;
    [Authored] float m_postClaimDelaySeconds = 0.6f, m_finalClaimDelaySeconds = 1;
    [Authored] float m_collapseDuration = 0.15f, m_shiftDuration = 0.25f, m_appearDuration = 0.2f;
    [Authored] JTEase m_collapseEase = JTEase.InBack, m_shiftEase = JTEase.OutQuad, m_appearEase = JTEase.OutBack;
    [Authored] RewardCopies m_rewardCopies = null!;
    [Authored] Feedback? m_claimFeedback;

    readonly List<TweenHandle> m_runningTweens = [];
    readonly OfferViewReport m_view = new();
    (string EventId, int StepIndex, bool IsOver)? m_built;
    bool m_closeHandledAck, m_openedOnSettledOffer;

    /// <summary>From a tap until its video, purchase and climb are over. The ladder isn't rebuilt meanwhile.</summary>
    bool m_claimSequenceRunning;

    /// <summary>The ladder is open, and about to show the step that the player has tapped.</summary>
    public static bool IsClaiming => UIController.Instance != null && Hub.StepOfferUI.IsShown
        && Hub.StepOfferUI.Get<StepOfferScreen>()!.m_claimSequenceRunning;

    protected override bool StaysWhenSwitchedOff => m_claimSequenceRunning;

    [Callable]
    public void OnCloseClicked()
    {
        m_closeHandledAck = true;
        Close();
    }

    protected override void OnOpen()
    {
        (m_closeHandledAck, m_claimSequenceRunning, m_built) = (false, false, null);
        m_openedOnSettledOffer = Feature.HasUnseenResults;
        ReportOpened();
        IAPService.Instance.Initialized += RefreshPrices;
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        IAPService.Instance.Initialized -= RefreshPrices;
        KillRunningTweens();
        m_view.Closed(OfferCustomParams.Create().Add("claimed_steps", Feature.GetEffectiveProgress()));

        // The end of the game closes it, too, and pays nothing: the free steps that are left wait for the next start.
        if (!m_closeHandledAck) return;
        Feature.NotifyScreenClosed();
        if (!Feature.IsFeatureEnabled || !Feature.HasUnseenResults) return;
        Feature.StartNextEvent(skipNextIntro: !m_openedOnSettledOffer);
        PaidUnseen.RevealSoon();
    }

    protected override void Refresh()
    {
        Feature.FinishEvent();
        Feature.MarkStartIntroShown();
        Feature.MarkAdVariantSeen();
        var due = (Feature.EventId, Feature.GetCurrentStepIndex(), !Feature.HasActiveEvent);
        if (!m_claimSequenceRunning && m_built != due) RefreshEntries();
    }

    static string PriceOf(int index)
    {
        string price = PriceText.Of(Feature.GetStepProductId(index), Feature.GetStepFallbackPriceUSD(index)).Text;
        return price.Length > 0 ? price : PriceText.Dollars(0);
    }

    static Promise ClaimFree(int index)
    {
        Feature.ClaimFreeStep(index, isAutoClaim: false);
        return Promise.Resolved();
    }

    static async Promise WatchAdAsync(int index)
    {
        if (!Hub.RequireRewardedAd(StepOfferService.AdPlacement) || !Feature.BeginAdStep(index)) return;
        await Hub.WatchRewardedAdAsync(StepOfferService.AdPlacement, Reward.ToRewards(Feature.GetStepRewards(index)),
            () => Feature.ClaimAdStep(index));
        Feature.CancelAdStep(index);
    }

    static void OnPurchaseComplete(int index, bool success)
    {
        if (success && Feature.IsStepClaimed(index)) Hub.ShowPurchaseCompletedUI(true);
        else if (success)
        {
            Log.Warning($"[StepOfferScreen] purchase of step {index} completed but the service didn't grant it. "
                + "Check that its ProductId has an IsStepOffer manifest entry.");
        }
        else Hub.ShowPurchaseFailedUI(true);
    }

    static OfferItems ItemsOf(int index) => OfferItems.FromShopRewards(Feature.GetStepRewards(index));

    static void RejectPurchase(int index, string reason) => OfferPurchaseFlow.RejectLocally(
        Feature.AnalyticsContext, Feature.GetStepProductId(index), reason, index, ItemsOf(index), null, optionsCount: 1);

    void RefreshEntries()
    {
        foreach (var entry in m_entryPool) entry.Owner.SetActive(false);
        BindEntries(Feature.GetEffectiveProgress());
    }

    void RefreshPrices()
    {
        if (!m_claimSequenceRunning) BindEntries(Feature.GetEffectiveProgress());
    }

    void BindEntries(int firstStep)
    {
        m_built = (Feature.EventId, firstStep, !Feature.HasActiveEvent);
        foreach (var (slot, entry) in m_entryPool.Index())
        {
            int index = firstStep + slot;
            entry.Owner.SetActive(index < Feature.StepCount);
            if (!entry.Owner.ActiveSelf) continue;
            entry.Owner.SetParent(m_slotAnchors[slot], keepWorldPlace: false);
            (entry.Rect.AnchoredPosition, entry.Owner.LocalScale) = (Vector2.Zero, Vector3.One);
            var step = Feature.Steps[index];

            // After the end only what is free can still be taken.
            bool isOpen = slot == 0 && (Feature.HasActiveEvent || step.Kind == StepOfferRewardKind.Free);
            entry.Bind(index, step, isOpen ? StepOfferEntryState.Active : StepOfferEntryState.Locked,
                step.Kind == StepOfferRewardKind.IAP ? PriceOf(index) : null, OnStepButtonClicked, m_tooltip);
        }
    }

    void ReportOpened()
    {
        if (Feature.EventId.Length == 0) return;
        string view = Feature.HasUnseenResults ? OfferViewReport.Results
            : Feature.NeedsStartIntro ? OfferViewReport.Intro : OfferViewReport.Main;
        m_view.Opened(Feature.AnalyticsContext, view, Feature.ProgressCustom());
        if (Feature.HasActiveEvent)
            OfferViewReport.Shown(Feature.AnalyticsContext, Feature.LastOpenCause, Feature.ProgressCustom());
    }

    /// <summary>The diver jumps, the rewards rise, the top rung goes and the others move up.</summary>
    async Promise PerformClaimSequenceAsync(int claimedStepIndex)
    {
        using var block = UIInputBlocker.Instance.Block();
        var (showing, head) = (Showing, m_entryPool[0]);
        TriggerClimbAnimation();
        head.PlayClaimVisuals();
        m_claimFeedback?.Play();
        m_rewardCopies.Play(Reward.ToRewards(Feature.GetStepRewards(claimedStepIndex)), head.RewardAnchor);
        await Promise.Wait(m_postClaimDelaySeconds);
        if (IsStillShowing(showing)) await PlayCollapseAndShiftAsync();
        if (IsStillShowing(showing)) await RefillAsync(claimedStepIndex + 1);

        // A video that ran past the offer's end was its last; free steps stay to be taken.
        bool isOver = Feature.AreAllStepsClaimed()
            || (Feature.IsEnded && Feature.GetStepKind(claimedStepIndex) == StepOfferRewardKind.Ad);
        if (!isOver) return;
        await Promise.Wait(m_finalClaimDelaySeconds);
        Feature.TryFinalizeOffer();
        if (IsStillShowing(showing)) OnCloseClicked();
    }

    void TriggerClimbAnimation()
    {
        int hash = Animator.HashOf(m_climbAnimationState);
        if (m_animator.GetState() is var state && state.NameHash == hash && state.NormalizedTime < m_climbActionEndNormalizedTime)
            Log.Error("[StepOfferScreen] climb animation's action part is still playing.");
        m_animator.Play(hash);
    }

    Promise PlayCollapseAndShiftAsync()
    {
        List<Promise> parts = [Track(m_entryPool[0].Owner.JTScale(Vector3.Zero, m_collapseDuration, m_collapseEase))];
        for (int slot = 1; slot < m_entryPool.Count && m_entryPool[slot].Owner.ActiveSelf; slot++)
        {
            m_entryPool[slot].Owner.SetParent(m_slotAnchors[slot - 1], keepWorldPlace: true);
            parts.Add(Track(m_entryPool[slot].Rect.JTAnchoredPos(Vector2.Zero, m_shiftDuration, m_shiftEase)));
        }

        return Promise.WhenAll(parts);
    }

    /// <summary>The entry that has gone from the top comes back at the foot, if there is a step for it.</summary>
    Promise RefillAsync(int firstStep)
    {
        var entry = m_entryPool[0];
        entry.Owner.SetActive(false);
        m_entryPool.RemoveAt(0);
        m_entryPool.Add(entry);
        m_runningTweens.Clear();
        BindEntries(firstStep);
        if (!entry.Owner.ActiveSelf) return Promise.Resolved();
        entry.Owner.LocalScale = Vector3.Zero;
        return Track(entry.Owner.JTScale(Vector3.One, m_appearDuration, m_appearEase));
    }

    Promise Track(TweenHandle tween)
    {
        m_runningTweens.Add(tween);
        return tween.ToPromise();
    }

    void KillRunningTweens()
    {
        foreach (var tween in m_runningTweens.ToArray()) tween.Kill();
        m_runningTweens.Clear();
    }

    void OnStepButtonClicked(int index)
    {
        if (m_claimSequenceRunning || IsClosing || !Feature.IsFeatureEnabled) return;
        var kind = Feature.GetStepKind(index);
        if (index != Feature.GetCurrentStepIndex()) Hub.ShowWarningText(Loc.Get("step_offer.claim_previous_steps"));
        else if (kind == StepOfferRewardKind.Free) RunClaim(index, ClaimFree);
        else if (!Feature.HasActiveEvent)
        {
            Hub.ShowWarningText(Loc.Get("live_ops.offer_has_expired"));
            if (kind == StepOfferRewardKind.IAP) RejectPurchase(index, "offer_expired");
        }
        else RunClaim(index, kind == StepOfferRewardKind.Ad ? WatchAdAsync : BuyAsync);
    }

    /// <summary>The service pays a step as soon as it is earned, whether this screen is still there or not.</summary>
    /// <param name="earn">Ends when the step is claimed, or when it is clear that it won't be.</param>
    void RunClaim(int index, Func<int, Promise> earn) => RunGuarded(async () =>
    {
        var (showing, offerId) = (Showing, Feature.EventId);
        m_claimSequenceRunning = true;
        await earn(index);
        if (IsStillShowing(showing) && Feature.EventId == offerId && Feature.IsStepClaimed(index))
            await PerformClaimSequenceAsync(index);
        if (!IsStillShowing(showing)) return;
        m_claimSequenceRunning = false;
        OnServiceChanged();
    });

    async Promise BuyAsync(int index)
    {
        string product = Feature.GetStepProductId(index);
        if (product.Length == 0)
        {
            Log.Warning($"[StepOfferScreen] IAP step {index} has no product id — check the ladder asset.");
            RejectPurchase(index, "product_missing");
            return;
        }

        var (showing, isAnswered) = (Showing, false);
        OfferPurchaseFlow.Buy(Feature.AnalyticsContext, product, OnAnswered, index, ItemsOf(index), null, optionsCount: 1);
        while (IsStillShowing(showing) && (!isAnswered || Hub.PurchaseCompletedUI.IsShown)) await Promise.YieldBeforeLateUpdate();

        void OnAnswered(bool success)
        {
            isAnswered = true;
            if (IsStillShowing(showing)) OnPurchaseComplete(index, success);
        }
    }
}
