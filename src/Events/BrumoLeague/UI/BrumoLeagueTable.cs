namespace Core.LiveOps.BrumoLeague;

/// <summary>The items of the league's list: the rows by rank, and between them the banners of the two zones.</summary>
public sealed class BrumoLeagueTable
{
    /// <summary>When the table opens at the promotion line, so many ranks are seen below it.</summary>
    const int RanksShownBelowLine = 2;

    readonly List<BrumoLeagueLobby.Entry?> m_items;

    public BrumoLeagueTable(List<BrumoLeagueLobby.Entry> entries, BrumoLeagueTier tier, int promoteCount, int demoteCount)
    {
        (Tier, m_items) = (tier, [.. entries.Select(static entry => (BrumoLeagueLobby.Entry?)entry)]);
        int count = entries.Count;
        bool promotes = BrumoLeagueTiers.CanPromote(tier) && promoteCount > 0;
        bool demotes = BrumoLeagueTiers.CanDemote(tier) && demoteCount > 0;
        if (promotes && demotes && promoteCount + demoteCount >= count) return;

        if (promotes && promoteCount < count) m_items.Insert(PromoteBannerIndex = promoteCount, null);
        if (demotes && demoteCount < count) m_items.Insert(DemoteBannerIndex = m_items.Count - demoteCount, null);
    }

    public BrumoLeagueTier Tier { get; }

    /// <summary>-1 without that banner.</summary>
    public int PromoteBannerIndex { get; } = -1;

    /// <inheritdoc cref="PromoteBannerIndex"/>
    public int DemoteBannerIndex { get; } = -1;

    public int Count => m_items.Count;

    /// <summary>-1 in an empty table.</summary>
    public int PlayerIndex => m_items.FindIndex(static item => item is { IsPlayer: true });

    /// <summary>
    /// The item that the table opens at, and the share of its height and of the viewport's that meet. A player below the
    /// promotion line is shown how far it is; one above it, their own row.
    /// </summary>
    public (int Index, double Share) OpeningAnchor => PromoteBannerIndex >= 0 && PlayerIndex > PromoteBannerIndex
        ? (m_items.FindLastIndex(item => item?.Rank <= PromoteBannerIndex + RanksShownBelowLine), 1)
        : (PlayerIndex, 0.5);

    /// <summary>Null for a banner.</summary>
    public BrumoLeagueLobby.Entry? this[int index] => m_items[index];

    /// <summary>-1 for a player who isn't in the table.</summary>
    public int IndexOf(string id) => m_items.FindIndex(item => item?.Id == id);
}
