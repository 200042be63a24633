using Core.Analytics.Offers;
using Core.Economy;
using Core.Events;
using Core.Gameplay.UI;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.IAP;
using Engine.Drawing;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.Shop;

/// <summary>
/// What the card and the pages of level-end offers share: the price, the report of the showing, and a purchase that continues
/// the level at most once, whether the store's delivery or the purchase's answer comes first.
/// </summary>
public abstract class LevelEndOfferViewBase : Component
{
    const string Placement = "level_end";

    [Authored] Button m_purchaseButton = null!;
    [Authored] Image? m_movesBadge;
    [Authored] string m_productId = "";

    /// <summary>Shown while the store has no price.</summary>
    [Authored] float m_fallbackPriceUsd;

    [Authored] int m_addMovesCount = 5;

    EgoShowing? m_showing;
    OfferContext m_context;
    int? m_slot;
    int m_movesTicket;
    bool m_shown, m_purchasing, m_movesGranted;

    public string ProductId => m_productId;

    protected abstract Text? PriceLabel { get; }

    protected abstract LocalizedText? MovesMessage { get; }

    /// <summary>All that the card shows but the moves.</summary>
    protected abstract List<Reward> Rewards { get; }

    static IAPService Store => IAPService.Instance;

    /// <summary>The delivery brought the moves that this view parked.</summary>
    bool MovesDelivered => LevelEndOfferMoves.WasGranted(m_movesTicket);

    int OptionsCount => m_slot != null && m_showing != null ? m_showing.OptionsCount : 1;

    /// <summary>The analytics' name for the screen that holds an offer.</summary>
    public static string PopupNameOf(Component offer)
    {
        // Screens share the canvas of their layer, so the outermost popup names the screen where there is one.
        var canvas = offer.Owner.GetAbove<Canvas>(includeInactive: true);
        string name = canvas != null ? canvas.Owner.Name : offer.Owner.Name;
        for (var above = offer.Owner; above != null; above = above.Parent)
        {
            if (above.Get<Popup>() != null) name = above.Name;
        }

        return Has("AddMoves") ? "add_moves"
            : Has("RoadRunner") ? "road_runner_lose"
            : Has("EventWarning") ? "event_warning_lose"
            : name;

        bool Has(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
    }

    public override void OnCreate() => m_purchaseButton.Clicked.Add(OnPurchaseButtonClicked);

    public override void OnEnable()
    {
        RefreshPrice();
        Store.Initialized += RefreshPrice;
        Store.ProductsChanged += RefreshPrice;
        Store.Purchased += OnProductPurchased;
    }

    public override void OnDisable()
    {
        LevelEndOfferMoves.Cancel(m_movesTicket);
        Store.Initialized -= RefreshPrice;
        Store.ProductsChanged -= RefreshPrice;
        Store.Purchased -= OnProductPurchased;
    }

    public void SetMessageCount(int addMovesCount)
    {
        if (MovesMessage != null) MovesMessage.SetVariable("n", addMovesCount);
    }

    /// <summary>Reports the impression, once per binding. Nothing can be bought before that.</summary>
    public void ReportShown(string showMethod)
    {
        if (m_shown || m_showing == null) return;
        m_shown = true;
        var custom = m_showing.Custom()
            .Add("show_method", showMethod).Add("add_moves", m_addMovesCount).Add("popup", PopupNameOf(this));
        OfferAnalytics.SendShown(m_context, Placement, Placement, m_slot, OptionsCount, custom);
    }

    /// <summary>Sets the text; if the label is a layer of a <see cref="MultiLayerText"/>, on all its layers.</summary>
    protected static void SetLabel(Text label, string text)
    {
        var layers = label.Get<MultiLayerText>();
        if (layers == null && label.Owner.Parent != null) layers = label.Owner.Parent.Get<MultiLayerText>();
        if (layers != null) layers.SetText(text);
        else label.Value = text;
    }

    /// <summary>Starts over with another product.</summary>
    /// <param name="slot">The index among the pages; null for a single card.</param>
    protected void BindProduct(
        string productId, float priceUsd, int addMovesCount, Sprite? movesBadge,
        EgoShowing? showing, OfferContext context, int? slot)
    {
        (m_productId, m_fallbackPriceUsd, m_addMovesCount) = (productId, priceUsd, addMovesCount);
        (m_showing, m_context, m_slot) = (showing, context, slot);
        (m_movesTicket, m_shown, m_purchasing, m_movesGranted) = (0, false, false, false);
        m_purchaseButton.Interactable = true;
        if (m_movesBadge != null && movesBadge != null) m_movesBadge.Sprite = movesBadge;
        SetMessageCount(addMovesCount);
        RefreshPrice();
    }

    protected abstract void WarnOfDeliveryWithoutMoves();

    protected virtual void OnPurchasingChanged(bool isPurchasing) { }

    static void ShowPurchaseResult(bool success)
    {
        if (UIController.Instance == null) return;
        if (success) UIController.Instance.ShowPurchaseCompletedUI(true);
        else UIController.Instance.ShowPurchaseFailedUI(true);
    }

    /// <summary>Resumes the level; the moves themselves came with the delivery.</summary>
    void GrantOfferMoves()
    {
        if (m_movesGranted) return;
        m_movesGranted = true;
        var popup = Owner.GetAbove<AddMovesPopup>(includeInactive: true);
        if (popup != null) popup.NotifyLevelEndOfferPurchased();
        Service.EventManager.SendEvent(new MovesPurchasedEvent(m_addMovesCount, MovesGrantSource.LevelEndOffer));
        Component? holder = Owner.GetAbove<Popup>(includeInactive: true);
        if (holder == null) holder = Canvas.Of(Owner);
        if (holder != null) holder.Owner.SetActive(false);
        ShowPurchaseResult(success: true);
    }

    void RefreshPrice()
    {
        if (m_productId.Length == 0 || PriceLabel == null) return;
        SetLabel(PriceLabel, PriceText.Of(m_productId, m_fallbackPriceUsd).Text);
    }

    void OnPurchaseButtonClicked()
    {
        if (m_productId.Length == 0 || m_purchasing || !m_shown) return;

        SetPurchasing(true);
        var popup = Owner.GetAbove<AddMovesPopup>();
        if (popup != null) popup.ReportLevelEndOfferPress();
        m_movesTicket = LevelEndOfferMoves.Park(m_addMovesCount);
        var items = OfferItems.FromRewards([.. Rewards, new Reward(GameResourceType.Moves, m_addMovesCount)]);
        int price = popup != null ? popup.GetCurrentPrice() : 0;
        var goods = LevelEndOfferMoves.GoodsOf(Rewards, m_addMovesCount, price, m_movesTicket);
        OfferPurchaseFlow.Buy(
            m_context, m_productId, OnPurchaseComplete, null, items, m_slot, OptionsCount, m_showing?.Custom(), goods);
    }

    void OnPurchaseComplete(bool success)
    {
        // The popup's next showing destroys its pages; the store may answer later than that.
        bool exists = this != null;

        // On a full disk the purchase counts as unfinished, but its balls are there.
        if (exists && IsActiveAndEnabled && MovesDelivered) GrantOfferMoves();
        else if (!success || !m_movesGranted) ShowPurchaseResult(success);
        if (exists) SetPurchasing(false);
    }

    void OnProductPurchased(string productId)
    {
        if (productId != m_productId || !IsActiveAndEnabled) return;
        if (MovesDelivered) GrantOfferMoves();
        else WarnOfDeliveryWithoutMoves();
    }

    void SetPurchasing(bool isPurchasing)
    {
        m_purchasing = isPurchasing;
        m_purchaseButton.Interactable = !isPurchasing;
        OnPurchasingChanged(isPurchasing);
    }
}
