using Core.Analytics.Offers;
using Core.Shop;
using Core.Texts;
using DorvoBrumo.IAP;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>
/// A column for each package, and Buy All. It closes when the offer is over, and a purchase leads on to the reveal.
/// </summary>
public abstract class ChoiceOfferScreen<T, TState> : LiveOpsPopup<T>
    where T : ChoiceOfferService<T, TState>
    where TState : ChoiceOfferState, new()
{
    [Authored] List<ChoiceOfferPackageView> m_packages = [];
    [Authored] StorePrice m_buyAllButton = null!;
    [Authored] CanvasGroup m_buyAllGroup = null!;
    [Authored] float m_buyAllUnavailableAlpha = 0.5f;

    /// <summary>Holds a text, which is struck through.</summary>
    [Authored] SceneObject m_buyAllOldPrice = null!;

    [Authored] SceneObject m_discountBadgeRoot = null!;
    [Authored] Text m_discountBadgeText = null!;

    /// <summary>The time to see the ticks before the reveal.</summary>
    [Authored] float m_purchasedHoldSeconds = 0.8f;

    /// <summary>From the tap until the purchase has failed, or the screen has closed after it.</summary>
    bool m_purchaseInFlight;

    string? m_purchaseProductId;
    bool m_columnOverflowLogged;

    /// <summary>The string key of the badge's text, whose variable is "n".</summary>
    protected abstract string DiscountKey { get; }

    /// <summary>Until the purchase has failed, or its goods are shown.</summary>
    protected override bool StaysWhenSwitchedOff => m_purchaseInFlight;

    /// <summary>A late payment ends the offer, too, and leads on to the reveal.</summary>
    protected override bool IsRoundGone => !Feature.HasActiveEvent && !Feature.Purchased;

    Button BuyAllButton => m_buyAllButton.Get<Button>()!;

    string LogTag => $"[{GetType().Name}]";

    public override void OnCreate()
    {
        foreach (var (index, column) in m_packages.Index())
            column.Button.Clicked.Add(() => BeginPurchase(Feature.Goods.Packages[index].ProductId));
        BuyAllButton.Clicked.Add(() => BeginPurchase(Feature.Goods.BuyAllProductId));
        m_buyAllButton.Changed += RefreshDiscount;
    }

    /// <summary>What Buy All is said to save; 0 hides the badge, or the old price.</summary>
    protected abstract (int Percent, decimal OldPrice) DiscountOf(ChoiceOfferPrices prices);

    protected abstract void EnqueueReveal();

    protected override void OnOpen()
    {
        (m_purchaseInFlight, m_purchaseProductId) = (false, null);
        base.OnOpen();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyScreenClosed(m_purchaseProductId);
        EnqueueReveal();
    }

    protected override void Refresh()
    {
        if (m_purchaseInFlight) return;
        if (!Feature.HasActiveEvent)
        {
            Close();
            return;
        }

        Feature.MarkAutoShown();
        RenderPackages();
    }

    void RenderPackages()
    {
        var goods = Feature.Goods;
        if (goods.Packages.Count > m_packages.Count && !m_columnOverflowLogged)
        {
            m_columnOverflowLogged = true;
            Log.Error($"{LogTag} the offer sells {goods.Packages.Count} packages but this prefab has {m_packages.Count} columns — "
                + "the rest are not shown (and can't be bought here). Give the skin a prefab with enough columns.", this);
        }

        foreach (var (index, column) in m_packages.Index())
        {
            column.Owner.SetActive(index < goods.Packages.Count);
            if (index >= goods.Packages.Count) continue;
            column.Bind(goods.Packages[index]);
            column.SetState(ResolveState(goods, index), animate: true);
        }

        m_buyAllButton.Show(goods.BuyAllProductId);
        m_buyAllGroup.Alpha = Feature.Purchased ? m_buyAllUnavailableAlpha : 1;
        SetAllInteractable(Feature.HasActiveEvent);
    }

    static ChoiceOfferPackageView.State ResolveState(ChoiceOfferGoods goods, int index) =>
        !Feature.Purchased ? ChoiceOfferPackageView.State.Available
        : goods.IsBuyAll(Feature.PurchasedProductId) || goods.Packages[index].ProductId == Feature.PurchasedProductId
            ? ChoiceOfferPackageView.State.Purchased
            : ChoiceOfferPackageView.State.Unavailable;

    void RefreshDiscount()
    {
        var (percent, oldPrice) = DiscountOf(ChoiceOfferPrices.Of(Feature.Goods));
        string? oldText = oldPrice > 0 ? PriceText.ReplaceAmount(m_buyAllButton.Text, oldPrice) : null;
        m_buyAllOldPrice.SetActive(oldText != null);
        m_buyAllOldPrice.GetBelow<Text>(includeInactive: true)!.Value = oldText ?? "";
        m_discountBadgeRoot.SetActive(percent > 0);
        if (percent > 0) m_discountBadgeText.Value = Loc.Get(DiscountKey, ("n", percent));
    }

    void SetAllInteractable(bool value)
    {
        foreach (var column in m_packages) column.Button.Interactable = value;
        BuyAllButton.Interactable = value;
    }

    void BeginPurchase(string productId)
    {
        if (m_purchaseInFlight || Feature.Purchased || productId.Length == 0) return;
        var (context, custom) = (Feature.AnalyticsContext.WithOfferId(productId), Feature.PackageCustom(productId));
        var (items, slot) = (OfferItems.FromShopRewards(Feature.RewardsFor(productId)), Feature.Goods.SlotIndexFor(productId));
        if (Feature.RemainingMs == 0)
        {
            OfferPurchaseFlow.RejectLocally(context, productId, "offer_expired", null, items, slot, Feature.CardCount, custom);
            Hub.ShowWarningText(Loc.Get("live_ops.offer_has_expired"));
            return;
        }

        (m_purchaseInFlight, m_purchaseProductId) = (true, productId);
        SetAllInteractable(false);
        Feature.BeginPurchaseHold(productId);

        // The outcome of a purchase that has reached the store is announced by the PurchaseFlowController.
        if (!OfferPurchaseFlow.Buy(context, productId, success => OnPurchaseComplete(productId, success), null, items, slot,
            Feature.CardCount, custom))
            Hub.ShowPurchaseFailedUI(true);
    }

    /// <summary>The screen may be hidden by now, or gone.</summary>
    void OnPurchaseComplete(string productId, bool success)
    {
        Feature.EndPurchaseHold();
        bool isRecorded = success && Feature.WasRecorded(productId);
        if (!isRecorded) Log.Warning($"{LogTag} purchase of '{productId}' {DescribeFailure(productId, success)}");
        if (this == null) return;
        if (isRecorded && IsOpen) RunGuarded(HandlePurchaseSuccessAsync);
        else if (isRecorded) EnqueueReveal();
        else
        {
            m_purchaseInFlight = false;
            OnServiceChanged();
        }
    }

    static string DescribeFailure(string productId, bool wasDelivered) => wasDelivered
        ? $"completed but the service recorded '{Feature.LastPurchaseOutcome}'. "
            + $"Check that the product has an {Feature.Kind.Flag} manifest entry and that the offer on record sells it."
        : $"did not complete (store initialized: {IAPService.Instance.IsInitialized}, "
            + $"product available: {IAPService.Instance.IsProductAvailable(productId)}).";

    async Promise HandlePurchaseSuccessAsync()
    {
        int showing = Showing;
        do await Promise.YieldBeforeLateUpdate();
        while (IsStillShowing(showing) && Hub.PurchaseCompletedUI.IsShown);
        if (!IsStillShowing(showing)) return;

        if (Feature.Purchased) RenderPackages();
        await Promise.Wait(m_purchasedHoldSeconds);
        if (IsStillShowing(showing)) Close();
    }
}

/// <summary>The amounts that an offer's goods cost.</summary>
/// <param name="Packages">
/// Empty unless they can be compared with <paramref name="BuyAll"/>: all the store's, or all the catalogue's.
/// </param>
public readonly record struct ChoiceOfferPrices(IReadOnlyList<decimal> Packages, decimal BuyAll)
{
    /// <summary>What the packages cost one by one; 0 if one of the prices is unknown.</summary>
    public decimal SeparateTotal => Packages.All(static price => price > 0) ? Packages.Sum() : 0;

    public static ChoiceOfferPrices Of(ChoiceOfferGoods goods)
    {
        var products = goods.Packages.Select(static package => package.ProductId).ToList();
        bool areComparable = products.TrueForAll(product => IsFromStore(product) == IsFromStore(goods.BuyAllProductId));
        return new(areComparable ? products.ConvertAll(AmountOf) : [], AmountOf(goods.BuyAllProductId));
    }

    static decimal AmountOf(string productId) => PriceText.Of(productId).Amount;

    static bool IsFromStore(string productId) => !string.IsNullOrEmpty(IAPService.Instance.GetPriceString(productId));
}
