using System.Numerics;
using Core.Analytics.Offers;
using Core.Shop;
using Core.Texts;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.Feedbacks;
using Foundation.UIComponents;

namespace Core.LiveOps.ProgressOffer;

/// <summary>
/// The track and its price. It stays in sight after a claim with which the offer ends.
/// </summary>
public sealed class ProgressOfferScreen : PaidOfferPopup<ProgressOfferService>, ILazyScrollRectController
{
    readonly List<ProgressOfferStageRow.ViewData> m_entries = [];

    [Authored] LazyScrollRect m_scroll = null!;
    [Authored] PoolObject m_rowPrefab = null!;
    [Authored] SceneObject m_buyRoot = null!;
    [Authored] SceneObject m_purchasedRoot = null!;
    [Authored] Button m_buyButton = null!;
    [Authored] StorePrice m_price = null!;
    [Authored] Text m_oldPriceText = null!;
    [Authored] Text m_discountBadgeText = null!;
    [Authored] Text m_totalRewardText = null!;
    [Authored] LocalizedText m_offerMessageText = null!;

    /// <summary>The price that is struck through is this many times the real one.</summary>
    [Authored] int m_priceMultiplier = 5;

    [Authored] RewardCopies m_rewardCopies = null!;
    [Authored] Feedback? m_claimFeedback;

    string m_eventId = "";

    /// <summary>Stays as it was when the last claim has made room for the next offer.</summary>
    ProgressOfferStatus m_status;

    public int DiscountPercent => (int)MathF.Round(100 - 100f / Math.Max(2, m_priceMultiplier));

    protected override long ShownRemainingMs => IsReplaced ? 0 : Feature.RemainingMs;

    protected override bool IsRoundGone => IsReplaced && m_status is not (ProgressOfferStatus.Complete or ProgressOfferStatus.GoesOn);

    bool IsReplaced => Feature.EventId != m_eventId;

    public override void OnCreate()
    {
        m_scroll.SetController(this);
        m_price.Changed += RefreshOldPrice;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        m_buyButton.Interactable = !IsReplaced && Feature.HasActiveEvent && !IsPurchaseInFlight;
    }

    [Callable]
    public void OnBuyButtonClicked()
    {
        if (IsReplaced || Feature.Purchased) return;
        Buy(Feature.AnalyticsContext, OfferItems.None,
            OfferCustomParams.Create().Add("progress", Feature.Progress).Add("stage_count", m_entries.Count));
    }

    [Callable]
    public void OnCloseButtonClicked()
    {
        Feature.CollectEndedStagesForReveal();
        MenuFlows.Enqueue<ProgressOfferEndRewardSequence>(isForced: true);
        Close();
    }

    public int GetItemCount() => m_entries.Count;

    public double GetItemHeight(int index, Rect container) => m_rowPrefab.Get<Rect>()!.Height;

    public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var rented = PrefabPool.Rent(m_rowPrefab);
        var row = rented.Get<ProgressOfferStageRow>()!;
        rented.Owner.LocalScale = Vector3.One;
        rented.Owner.Name = $"Stage{index + 1}";
        row.ClaimClicked = OnRowClaimClicked;
        row.Bind(m_entries[index]);
        (view, viewTransform) = (rented, rented.Get<Rect>());
    }

    public void OnItemInvisible(int index, object view) => PrefabPool.TryReturnInstance(view as PoolObject);

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    protected override void OnOpen()
    {
        m_eventId = Feature.EventId;
        base.OnOpen();
        m_scroll.PrecalculateTotalHeights();
        int firstUnclaimed = m_entries.FindIndex(static entry => !entry.Claimed);
        double end = Math.Max(0, m_scroll.GetTotalHeight() - m_scroll.Viewport.Height);
        ScrollTo(firstUnclaimed > 0 ? Math.Min(end, m_scroll.GetItemPosition(firstUnclaimed, 0)) : 0);
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyScreenClosed(animationFinished: true);
    }

    protected override void Refresh()
    {
        if (!IsReplaced) ShowOffer();
        double position = m_scroll.Position;
        m_scroll.Refresh();
        ScrollTo(position);
    }

    void ShowOffer()
    {
        m_status = Feature.Status;
        m_buyRoot.SetActive(!Feature.Purchased);
        m_purchasedRoot.SetActive(Feature.Purchased);
        m_offerMessageText.Key = m_status switch
        {
            ProgressOfferStatus.OnSale => "progress_offer.buy_message",
            ProgressOfferStatus.OnSaleComplete => "progress_offer.buy_reached",
            ProgressOfferStatus.Running => "progress_offer.activate_message",
            ProgressOfferStatus.Complete => "progress_offer.reached",
            _ => "progress_offer.goes_on",
        };
        m_totalRewardText.Value = Loc.Get("progress_offer.up_to", ("n", NumberFormat.Grouped(Feature.TotalCoinReward())));
        m_discountBadgeText.Value = Loc.Get("progress_offer.discount", ("n", DiscountPercent));
        m_price.Show(Feature.ProductId);
        m_entries.Clear();
        foreach (var stage in Feature.Track.Stages)
            m_entries.Add(new(stage, Math.Clamp(Feature.Progress, 0, stage.Requirement), Feature.IsStageClaimed(stage.Index),
                Feature.Purchased));
    }

    void RefreshOldPrice() => m_oldPriceText.Value =
        PriceText.ReplaceAmount(m_price.Text, m_price.Amount * Math.Max(1, m_priceMultiplier),
            MidpointRounding.ToEven) ?? m_price.Text;

    void ScrollTo(double position)
    {
        m_scroll.PrecalculateTotalHeights();
        m_scroll.Position = position;
        m_scroll.UpdateNow();
    }

    void OnRowClaimClicked(int index, Vector3 position)
    {
        if (IsReplaced) return;

        // The last claim ends the offer, whose state can't be read afterwards.
        m_entries[index] = m_entries[index] with { Claimed = true };
        Feature.ClaimStage(index);
        m_claimFeedback?.Play();
        m_rewardCopies.Play([.. m_entries[index].Stage.Rewards], _ => position);
    }
}
