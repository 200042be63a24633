using System.Numerics;
using Core.Analytics.Offers;
using Core.Shop;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>The ladder: the current step at the top, and the next ones below it.</summary>
public sealed partial class StepOfferScreen : LiveOpsPopup<StepOfferService>
{
    /// <summary>Entry i is in slot i; inactive entries are free.</summary>
    [Authored] List<StepOfferStepEntryView> m_entryPool = [];

    [Authored] List<SceneObject> m_slotAnchors = [];
    [Authored] Tooltip m_tooltip = null!;

    (string EventId, int StepIndex, bool IsOver)? m_built;
    (OfferContext Context, string ViewType)? m_openView;
    bool m_closeHandledAck, m_openedOnSettledOffer;

    /// <summary>From a tap until its video, purchase and climb are over. The ladder isn't rebuilt meanwhile.</summary>
    bool m_claimSequenceRunning;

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
        ReportOfferViewOpened();
        IAPService.Instance.Initialized += RefreshPrices;
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        IAPService.Instance.Initialized -= RefreshPrices;
        KillRunningTweens();
        ReportOfferViewClosed();
        if (m_closeHandledAck) Feature.NotifyScreenClosed();
        if (!Feature.IsFeatureEnabled || !Feature.HasUnseenResults) return;
        if (m_closeHandledAck) Feature.StartNextEvent(skipNextIntro: !m_openedOnSettledOffer);
        else
        {
            Log.Message("[StepOfferScreen] Unhandled lifecycle event.");
            Feature.AcknowledgeResults();
        }
    }

    protected override void Refresh()
    {
        Feature.FinishEvent();
        Feature.MarkStartIntroShown();
        Feature.MarkAdVariantSeen();
        var due = (Feature.EventId, Feature.GetCurrentStepIndex(), !Feature.HasActiveEvent);
        if (!m_claimSequenceRunning && m_built != due) RefreshEntries();
    }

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

    static string PriceOf(int index) =>
        PriceText.Of(Feature.GetStepProductId(index), Feature.GetStepFallbackPriceUSD(index)).Text is { Length: > 0 } price
            ? price : PriceText.Dollars(0);

    void ReportOfferViewOpened()
    {
        if (Feature.EventId.Length == 0) return;
        var context = Feature.AnalyticsContext;
        string view = Feature.HasUnseenResults ? OfferViewReport.Results
            : Feature.NeedsStartIntro ? OfferViewReport.Intro : OfferViewReport.Main;
        m_openView = (context, view);
        OfferAnalytics.SendViewOpen(context, view, Feature.ProgressCustom());
        if (Feature.HasActiveEvent)
        {
            OfferViewReport.Shown(context, Feature.LastOpenCause, Feature.ProgressCustom());
        }
    }

    void ReportOfferViewClosed()
    {
        if (m_openView is not var (context, view)) return;
        m_openView = null;
        OfferAnalytics.SendViewClose(
            context, view, OfferCustomParams.Create().Add("claimed_steps", Feature.GetEffectiveProgress()));
    }
}
