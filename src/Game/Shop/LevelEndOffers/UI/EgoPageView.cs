using System.Numerics;
using Core.Boosters;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.Shop;

/// <summary>One level-end offer, as a page of the carousel below the out-of-balls popup.</summary>
public sealed class EgoPageView : LevelEndOfferViewBase
{
    const float MinMessageWidth = 60;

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

    [Authored] Rect? m_itemsBox;
    [Authored] Rect? m_movesItem;

    /// <summary>The moves are the first cell of the row.</summary>
    [Authored] bool m_movesInBox = true;

    [Authored] bool m_showPlus = true;

    /// <summary>Has the children "Image_Icon", "Text_Amount" and "Lock".</summary>
    [Authored] SceneObject? m_rewardTemplate;

    [Authored] SceneObject? m_plusTemplate;

    /// <summary>The least; beside few rewards the moves get as wide a cell as these.</summary>
    [Authored] float m_movesItemWidth = 196;

    [Authored] float m_boxPadding = 14;
    [Authored] float m_movesMessageInset = 24;
    [Authored] float m_maxIconSize = 140, m_minIconSize = 64;

    /// <summary>The share of a cell's width that its icon takes.</summary>
    [Authored] float m_iconFill = 0.8f;

    [Authored] float m_iconY = 24, m_amountY = -62, m_plusY = -6;
    [Authored] List<IconStyle> m_iconStyles = [];
    [Authored] bool m_hideAmountOfOne;

    List<Reward> m_rewards = [];
    AutoSlider? m_slider;
    (Vector2 Size, Vector2 Position)? m_titleRest;
    readonly List<SceneObject> m_clones = [];

    public string Sku => ProductId;

    protected override Text? PriceLabel => m_priceText;

    protected override LocalizedText? MovesMessage => m_movesMessage;

    protected override List<Reward> Rewards => m_rewards;

    public static Func<GameResourceType, Sprite?> IconProvider { get; set; } =
        static type => EconomyService.Instance.GetIcon(type);

    public override void OnCreate()
    {
        base.OnCreate();
        m_slider = AutoSlider.FindFor(this);
    }

    public void Bind(EgoDto offer, int addMovesCount, Sprite? movesBadge, EgoShowing? showing, int slot)
    {
        m_rewards = offer.ResolveRewards();
        BindProduct(
            offer.Sku, (float)offer.PriceUsd, addMovesCount, movesBadge, showing, showing?.Context(offer.Sku) ?? default, slot);
        ShowTitle(Loc.GetOrRaw(offer.Title) ?? "");
        string badge = Loc.GetOrRaw(offer.Badge) ?? "";
        if (m_badgeText != null) SetLabel(m_badgeText, badge);
        if (m_badgeRoot != null) m_badgeRoot.SetActive(badge.Length > 0);
        LayoutRewards();
    }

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

    /// <summary>Shows the moves, then each reward, with plus signs between them.</summary>
    void LayoutRewards()
    {
        m_clones.ForEach(static clone => clone.Destroy());
        m_clones.Clear();
        if (m_itemsBox == null || m_movesItem == null) return;

        var cells = CollectCells();
        float width = m_itemsBox.Width - 2 * m_boxPadding;
        float movesWidth = m_movesInBox ? Math.Clamp(width / (cells.Count + 1), Math.Min(m_movesItemWidth, width), width) : 0;
        if (m_movesInBox) PlaceMovesTile(m_movesItem, -width / 2, movesWidth);
        if (cells.Count == 0) return;

        float unit = (width - movesWidth) / cells.Sum(static cell => cell.Style.Share);
        float scale = m_maxIconSize > 0 ? Math.Max(Math.Min(unit * m_iconFill, m_maxIconSize), m_minIconSize) / m_maxIconSize : 1;
        float x = -width / 2 + movesWidth;
        foreach (var (index, cell) in cells.Index())
        {
            if (m_showPlus && (index > 0 || m_movesInBox)) Spawn(m_plusTemplate, new Vector2(x, m_plusY));
            float cellWidth = unit * cell.Style.Share;
            var view = Spawn(m_rewardTemplate, new Vector2(x + cellWidth / 2, 0));
            if (view != null) Fill(view, cell, cellWidth, scale);
            x += cellWidth;
        }
    }

    List<Cell> CollectCells()
    {
        var cells = new List<Cell>();
        foreach (var reward in m_rewards)
        {
            var style = m_iconStyles.Find(candidate => candidate.Type == reward.Type) ?? new IconStyle();
            var icon = style.Icon != null ? style.Icon : IconProvider(reward.Type);
            if (icon != null) cells.Add(new Cell(reward, style, icon));
            else Log.Warning($"[EGO] No icon for {reward.Type} on '{Sku}' — not drawn.");
        }

        return cells;
    }

    void PlaceMovesTile(Rect tile, float left, float width)
    {
        tile.AnchoredPosition = tile.AnchoredPosition with { X = left + width / 2 };
        if (m_movesMessage == null || m_movesMessage.Owner.Parent != tile.Owner) return;
        var message = m_movesMessage.Get<Rect>()!;
        message.Size = message.Size with { X = Math.Max(width - m_movesMessageInset, MinMessageWidth) };
    }

    SceneObject? Spawn(SceneObject? template, Vector2 position)
    {
        if (template == null) return null;
        var clone = template.Clone(m_itemsBox!.Owner);
        clone.Name = template.Name;
        Rect.Of(clone)!.AnchoredPosition = position;
        clone.SetActive(true);
        m_clones.Add(clone);
        return clone;
    }

    void Fill(SceneObject view, Cell cell, float width, float scale)
    {
        var (reward, style, sprite) = cell;
        var icon = view.Find("Image_Icon")!.Get<Image>()!;
        icon.Sprite = sprite;
        icon.Rect.Size = new Vector2(scale * (style.Size > 0 ? style.Size : m_maxIconSize));
        icon.Rect.AnchoredPosition = new Vector2(0, m_iconY) + scale * style.Offset;

        var amount = view.Find("Text_Amount")!.Get<Text>()!;
        SetLabel(amount, m_hideAmountOfOne && reward.Amount == 1 ? "" : UIRewardItem.FormatCount(reward.Type, reward.Amount));
        amount.Rect.Size = amount.Rect.Size with { X = width };
        amount.Rect.AnchoredPosition = new Vector2(0, m_amountY);
        view.Find("Lock")!.Get<BoosterLock>()!.ShowFor(reward.Type);
    }

    /// <summary>How one kind of reward stands in the row.</summary>
    public sealed class IconStyle
    {
        [Authored] public GameResourceType Type { get; set; }

        /// <summary>In place of the economy's icon.</summary>
        [Authored] public Sprite? Icon { get; set; }

        /// <summary>0 for the largest.</summary>
        [Authored] public float Size { get; set; }

        [Authored] public Vector2 Offset { get; set; }

        /// <summary>Relative to a normal cell; 0 or less counts as 1.</summary>
        [Authored] public float Width { get; set; }

        public float Share => Width > 0 ? Width : 1;
    }

    readonly record struct Cell(Reward Reward, IconStyle Style, Sprite Icon);
}
