using System.Globalization;
using Engine.Drawing;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Lists each prize of the board once, with the chance that the next spin wins it.</summary>
public sealed class PushTheTempoProbabilitiesPopup : LiveOpsPopup<PushTheTempoService>
{
    readonly List<PushTheTempoProbabilityTileView> m_tiles = [];
    readonly List<string> m_percentTexts = [];

    [Authored] SceneObject m_rowTemplate = null!;
    [Authored] SceneObject m_rows = null!;

    /// <summary>Of the wheel's gondolas, in their order.</summary>
    [Authored] List<Sprite> m_cabins = [];

    public event Action? Closed;

    protected override void OnClosed()
    {
        base.OnClosed();
        Listeners.Notify(Closed);
    }

    protected override void Refresh()
    {
        long[] weights = Feature.GetNextSpinWeights();
        var groups = Enumerable.Range(0, Feature.TileCount)
            .Where(static index => Feature.Tiles[index].IsValid)
            .GroupBy(static index => Feature.Tiles[index].ToReward())
            .ToList();
        PushTheTempoProbabilityFormatter.Format(
            groups.ConvertAll(group => group.Sum(i => weights[i])), weights.Sum(), m_percentTexts);

        while (m_tiles.Count < groups.Count) m_tiles.Add(m_rowTemplate.Clone(m_rows).Get<PushTheTempoProbabilityTileView>()!);
        foreach (var (index, row) in m_tiles.Index())
        {
            row.Owner.SetActive(index < groups.Count);
            if (groups.ElementAtOrDefault(index) is { } group)
                row.Bind(group.Key.Type, group.Key.Amount, m_percentTexts[index], claimed: group.All(Feature.IsTileWon),
                    m_cabins[group.First() % m_cabins.Count]);
        }
    }
}

/// <summary>
/// Writes shares as percentages with three decimals that add up to 100, and never rounds a chance down to zero.
/// </summary>
public static class PushTheTempoProbabilityFormatter
{
    const long Whole = 100_000, UnitsPerPercent = Whole / 100;

    public static void Format(IReadOnlyList<long> numerators, long denominator, List<string> texts)
    {
        long[] units = [.. numerators.Select(share => HasChance(share) ? (long)((Int128)share * Whole / denominator) : 0)];
        long sum = units.Select((count, i) => HasChance(numerators[i]) ? Math.Max(1, count) : 0).Sum();

        // The truncation remainder goes to the largest share.
        int largest = numerators.Count > 0 ? numerators.Index().MaxBy(static share => share.Item).Index : -1;
        if (largest >= 0 && units[largest] > 0 && sum < Whole) units[largest] += Whole - sum;

        texts.Clear();
        foreach (var (index, share) in numerators.Index())
        {
            bool isTiny = units[index] == 0 && HasChance(share);
            decimal percent = isTiny ? FloorToFirstDigit(share * 100m / denominator) : (decimal)units[index] / UnitsPerPercent;
            texts.Add(percent.ToString("0.############################", CultureInfo.InvariantCulture) + "%");
        }

        bool HasChance(long share) => share > 0 && denominator > 0;
    }

    static decimal FloorToFirstDigit(decimal value)
    {
        decimal scale = UnitsPerPercent * 10;
        while (value * scale < 1) scale *= 10;
        return decimal.Floor(value * scale) / scale;
    }
}
