/*
 * Turns weights into percentage texts by counting in thousandths of a percent. Shares are
 * truncated, the largest takes what is missing to 100, and a chance too small for three decimals
 * is written out to its first digit.
 */
using System.Globalization;

namespace Core.LiveOps.PushTheTempo;

/// <summary>
/// Writes shares as percentages with three decimals that add up to 100, and never rounds a chance down to zero.
/// </summary>
public static class PushTheTempoProbabilityFormatter
{
    const long Whole = 100_000, UnitsPerPercent = Whole / 100;

    public static void Format(IReadOnlyList<long> numerators, long denominator, List<string> texts)
    {
        // Int128 keeps the product from overflowing. Three shares of 1 in 3 give 33333 units each,
        // and the first takes the missing one: 33.334%, 33.333%, 33.333%.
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

    /// <summary>
    /// Needs a value above zero, or the loop would not end. 1 in 300000 is 0.000333...%, which
    /// becomes 0.0003.
    /// </summary>
    static decimal FloorToFirstDigit(decimal value)
    {
        decimal scale = UnitsPerPercent * 10;
        while (value * scale < 1) scale *= 10;
        return decimal.Floor(value * scale) / scale;
    }
}
