using System.Numerics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.Shop;

/// <summary>One level-end offer, as a page of the carousel below the out-of-balls popup.</summary>
public sealed partial class EgoPageView : LevelEndOfferViewBase
{
    [Authored] Text? m_titleText;

    /// <summary>Takes the place of <see cref="m_titleText"/>.</summary>
    [Authored] MultiLayerText? m_titleLayers;

    /// <summary>How much wider the title may become so that no word of it breaks.</summary>
    [Authored] float m_titleGrowRight;

    [Authored] SceneObject? m_badgeRoot;
    [Authored] Text? m_badgeText;
    [Authored] Text? m_priceText;

    /// <summary>The text's variable "n" is the number of moves.</summary>
    [Authored] LocalizedText? m_movesMessage;

    List<Reward> m_rewards = [];
    AutoSlider? m_slider;
    (Vector2 Size, Vector2 Position)? m_titleRest;

    public string Sku => ProductId;

    protected override Text? PriceLabel => m_priceText;

    protected override LocalizedText? MovesMessage => m_movesMessage;

    public override void OnCreate()
    {
        base.OnCreate();
        m_slider = AutoSlider.FindFor(this);
    }

    public void Bind(EgoDto offer, int addMovesCount, Sprite? movesBadge, EgoShowing? showing, int slot)
    {
        m_rewards = offer.ResolveRewards();
        BindProduct(offer.Sku, offer.PriceUsd, addMovesCount, movesBadge, showing, showing?.Context(offer.Sku) ?? default, slot);
        ShowTitle(Loc.GetOrRaw(offer.Title) ?? "");
        string badge = Loc.GetOrRaw(offer.Badge) ?? "";
        if (m_badgeText != null) SetLabel(m_badgeText, badge);
        if (m_badgeRoot != null) m_badgeRoot.SetActive(badge.Length > 0);
        LayoutRewards();
    }

    protected override OfferItems ItemsWith(Reward moves) => OfferItems.FromRewards([.. m_rewards, moves]);

    protected override void WarnOfDeliveryWithoutMoves() =>
        Log.Warning($"[EGO] '{Sku}' delivered without this page's moves — not resuming the attempt.");

    protected override void OnPurchasingChanged(bool isPurchasing)
    {
        if (m_slider == null) return;
        if (isPurchasing) m_slider.Lock(this);
        else m_slider.Release(this);
    }

    void ShowTitle(string title)
    {
        var label = m_titleLayers != null ? m_titleLayers.Owner.GetBelow<Text>(includeInactive: true) : m_titleText;
        if (label == null) return;
        if (m_titleGrowRight > 0) FitTitle(m_titleLayers != null ? m_titleLayers.Get<Rect>()! : label.Rect, label, title);
        if (m_titleLayers != null) m_titleLayers.SetText(title);
        else label.Value = title;
    }

    /// <summary>Widens the title to its longest word, keeping its left edge.</summary>
    void FitTitle(Rect rect, Text label, string title)
    {
        (rect.SizeDelta, rect.AnchoredPosition) = m_titleRest ??= (rect.SizeDelta, rect.AnchoredPosition);
        float widest = 0;
        foreach (string word in title.Split([' ', '\n', '\u00A0'], StringSplitOptions.RemoveEmptyEntries))
        {
            label.Value = word;
            widest = Math.Max(widest, label.PreferredWidth);
        }

        float grow = Math.Clamp(widest - rect.Width, 0, m_titleGrowRight);
        rect.SizeDelta += new Vector2(grow, 0);
        rect.AnchoredPosition += new Vector2(grow * rect.Pivot.X, 0);
    }
}
