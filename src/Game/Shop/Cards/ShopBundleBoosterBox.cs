using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.UI;
using static Core.Shop.Data.GameResourceType;

namespace Core.Shop;

/// <summary>A group of boosters on a bundle's card, with a hand-made layout for each number of them.</summary>
public sealed class ShopBundleBoosterBox : Component
{
    const int InGameBoosterCount = 4;

    /// <summary>Display order: in-level boosters, pre-level boosters with their unlimited windows, then lives.</summary>
    static readonly GameResourceType[] s_order =
        [FairyDust, Piercing, BigBall, InfiniteMoves, Barrage, BarrageUnlimited, Plb02, InfiniteLives];

    readonly List<ShopBundleBoosterItem> m_items = [];

    [Authored] ShopBundleBoosterItem m_itemTemplate = null!;

    /// <summary>The first is for one entry, and so on. The box becomes as wide as the one in use.</summary>
    [Authored] List<Layout> m_layouts = [];

    [Authored] Dictionary<GameResourceType, float> m_iconTuning = [];

    public int Capacity => m_layouts.Count;

    /// <summary>Negative for what isn't shown in a box.</summary>
    public static int OrderOf(GameResourceType type) => Array.IndexOf(s_order, type);

    public static bool IsBoxReward(GameResourceType type) => OrderOf(type) >= 0;

    public static bool IsInGameBooster(GameResourceType type) => OrderOf(type) is >= 0 and < InGameBoosterCount;

    public static bool IsPreGameBooster(GameResourceType type) => OrderOf(type) >= InGameBoosterCount && type != InfiniteLives;

    /// <summary>The rewards that belong in boxes, summed and in their order.</summary>
    public static List<Reward> Collect(IEnumerable<Reward> rewards) =>
        [.. Reward.Aggregate(rewards).Where(static reward => IsBoxReward(reward.Type))
            .OrderBy(static reward => OrderOf(reward.Type))];

    /// <summary>An empty list hides the box.</summary>
    public void Show(IReadOnlyList<Reward> boosters)
    {
        int count = Math.Min(boosters.Count, Capacity);
        if (count < boosters.Count)
        {
            Log.Warning($"[Shop] Bundle card '{Owner.Name}' has {boosters.Count} boosters but layouts for only {count}; "
                + $"showing the first {count}. Add a layout to ShopBundleBoosterBox.");
        }

        foreach (var item in m_items) item.Owner.SetActive(false);
        for (int i = 0; i < Capacity; i++) m_layouts[i].Root.Owner.SetActive(i == count - 1);
        Owner.SetActive(count > 0);
        if (count == 0) return;
        var layout = m_layouts[count - 1];
        Rect.Of(Owner)!.Width = layout.Root.Width;
        for (int i = 0; i < count; i++) Place(boosters[i], layout, i);
    }

    void Place(Reward booster, Layout layout, int index)
    {
        if (index >= layout.Points.Count)
        {
            Log.Warning(
                $"[Shop] Bundle card '{Owner.Name}': layout for {m_layouts.IndexOf(layout) + 1} boosters is missing "
                + $"point {index}.");
            return;
        }

        if (index == m_items.Count) m_items.Add(m_itemTemplate.Owner.Clone(Owner).Get<ShopBundleBoosterItem>()!);
        var item = m_items[index];
        item.Owner.SetParent(layout.Points[index].Owner, keepWorldPlace: false);
        item.Owner.LocalScale = new Vector3(layout.ItemScale > 0 ? layout.ItemScale : 1);
        var icon = EconomyService.Instance.GetIcon(booster.Type);
        item.Bind(icon, UIRewardItem.FormatCount(booster.Type, booster.Amount), m_iconTuning.GetValueOrDefault(booster.Type, 1));
        item.ShowLockFor(booster.Type);
        item.Owner.SetActive(true);
    }

    /// <summary>The slots for one particular number of entries.</summary>
    public sealed class Layout
    {
        [Authored] public Rect Root { get; set; } = null!;

        [Authored] public List<Rect> Points { get; set; } = [];

        [Authored] public float ItemScale { get; set; }
    }
}
