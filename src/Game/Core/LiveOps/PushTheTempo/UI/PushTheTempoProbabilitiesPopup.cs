/*
 * Shows the odds of the next spin with one row per distinct prize. Tiles that give the same reward
 * are merged and their weights summed, then PushTheTempoProbabilityFormatter turns the sums into
 * texts that the rows pick up by the same index.
 */
using Engine.Drawing;

namespace Core.LiveOps.PushTheTempo;

/// <summary>Lists each prize of the board once, with the chance that the next spin wins it.</summary>
public sealed class PushTheTempoProbabilitiesPopup : LiveOpsPopup<PushTheTempoService>
{
    /// <summary>
    /// Rows are cloned when a refresh needs more than before, then reused; surplus ones are
    /// switched off and not bound.
    /// </summary>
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
        Closed?.Invoke();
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
            // A prize counts as claimed once every tile that gives it is won. Its cabin follows
            // from its first tile: with 8 sprites, tile 10 takes sprite 2.
            if (groups.ElementAtOrDefault(index) is { } group)
                row.Bind(group.Key.Type, group.Key.Amount, m_percentTexts[index], claimed: group.All(Feature.IsTileWon),
                    m_cabins[group.First() % m_cabins.Count]);
        }
    }
}
