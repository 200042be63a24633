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
    const string GoesOnKey = "progress_offer.goes_on", ReachedKey = "progress_offer.reached";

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

    /// <summary>It was bought too late for this offer, and goes on with the next.</summary>
    bool m_goesOn;

    bool m_carriesOver;

    /// <summary>It was the track's last stage, or the time was up and nothing else was owed.</summary>
    bool m_endsWithClaim;

    public int DiscountPercent => (int)MathF.Round(100 - 100f / Math.Max(2, m_priceMultiplier));

    protected override long ShownRemainingMs => IsCompleted ? 0 : Feature.RemainingMs;

    /// <summary>It then tells how the purchase goes on.</summary>
    protected override bool StaysWhenSwitchedOff => m_goesOn || base.StaysWhenSwitchedOff;

    /// <summary>Whoever has just paid mustn't take it for lost.</summary>
    protected override string GoneKey => m_carriesOver && m_purchasedRoot.ActiveSelf ? GoesOnKey : base.GoneKey;

    /// <summary>The next offer may begin in the same moment.</summary>
    protected override bool IsRoundGone => IsCompleted && !m_endsWithClaim;

    /// <summary>The offer that is shown is over.</summary>
    bool IsCompleted => Feature.EventId != m_eventId;

    string MessageKey
    {
        get
        {
            if (m_goesOn || Feature.GoesOn) return GoesOnKey;
            if (IsCompleted) return ReachedKey;
            if (m_carriesOver) return "progress_offer.carries_over";
            bool isMoreToWin = Feature.RemainingMs > 0 && !Feature.HasCompletedTrack;
            return (Feature.Purchased, isMoreToWin) switch
            {
                (true, true) => "progress_offer.activate_message",
                (true, false) => ReachedKey,
                (false, true) => "progress_offer.buy_message",
                (false, false) => "progress_offer.buy_reached",
            };
        }
    }

    public override void OnCreate()
    {
        m_scroll.SetController(this);
        m_price.Changed += RefreshOldPrice;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        m_buyButton.Interactable = !IsCompleted && Feature.HasActiveEvent && !IsPurchaseInFlight;
        if (!IsCompleted && m_carriesOver != Feature.CarriesOver) ShowWhetherBought();
    }

    [Callable]
    public void OnBuyButtonClicked()
    {
        if (IsCompleted || Feature.Purchased) return;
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
        (m_eventId, m_goesOn, m_endsWithClaim) = (Feature.EventId, false, false);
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

    protected override void OnPurchaseComplete(bool success)
    {
        m_goesOn = success && (IsCompleted || !Feature.Purchased);
        if (!m_goesOn) return;
        ShowWhetherBought();

        // The stages that were reached are paid already.
        foreach (var (index, entry) in m_entries.ToArray().Index())
            m_entries[index] = entry with { Purchased = true, Claimed = entry.Reached };
        Refresh();
    }

    protected override void Refresh()
    {
        if (!IsCompleted && !m_goesOn) ShowOffer();
        else m_offerMessageText.Key = MessageKey;
        double position = m_scroll.Position;
        m_scroll.Refresh();
        ScrollTo(position);
    }

    void ShowOffer()
    {
        ShowWhetherBought();
        m_totalRewardText.Value = Loc.Get("progress_offer.up_to", ("n", NumberFormat.Grouped(Feature.TotalCoinReward())));
        m_discountBadgeText.Value = Loc.Get("progress_offer.discount", ("n", DiscountPercent));
        m_price.Show(Feature.ProductId);
        m_entries.Clear();
        foreach (var stage in Feature.Track.Stages)
            m_entries.Add(new(stage, Math.Clamp(Feature.Progress, 0, stage.Requirement), Feature.IsStageClaimed(stage.Index),
                Feature.Purchased));
    }

    void ShowWhetherBought()
    {
        bool isBought = m_goesOn || Feature.Purchased;
        m_carriesOver = Feature.CarriesOver;
        m_buyRoot.SetActive(!isBought);
        m_purchasedRoot.SetActive(isBought);
        m_offerMessageText.Key = MessageKey;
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
        if (IsCompleted) return;

        // The last claim ends the offer, whose state can't be read afterwards.
        m_entries[index] = m_entries[index] with { Claimed = true };
        m_endsWithClaim = true;
        Feature.ClaimStage(index);
        m_endsWithClaim = IsCompleted;
        m_claimFeedback?.Play();
        m_rewardCopies.Play([.. m_entries[index].Stage.Rewards], _ => position);
    }
}
