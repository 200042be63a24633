using Core.Shop.Data;

namespace Core.Boosters;

/// <summary>The packs of boosters that coins buy.</summary>
public sealed class BoosterPurchaseConfig : DataAsset
{
    [Authored] Entry[] m_entries = [];

    public IReadOnlyList<Entry> Entries => m_entries;

    /// <summary>The first pack of that booster.</summary>
    public bool TryGet(GameResourceType type, out int amount, out int price)
    {
        var entry = Array.Find(m_entries, entry => entry.Type == type);
        (amount, price) = entry != null ? (entry.Amount, entry.Price) : (0, 0);
        return entry != null;
    }

    /// <summary>A number of uses of a booster, and their price in coins.</summary>
    public sealed class Entry
    {
        [Authored] public GameResourceType Type { get; set; }

        [Authored] public int Amount { get; set; }

        [Authored] public int Price { get; set; }
    }
}
