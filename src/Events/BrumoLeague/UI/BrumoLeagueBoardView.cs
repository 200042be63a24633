using DorvoBrumo.Backend.Save;
using Engine.Loop;
using Engine.UI;
using Foundation.UIComponents;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// The scrolling table. Rows slide from where the player last saw them to their new ranks, and while the player's own is out of
/// sight below, a copy is pinned to the foot.
/// </summary>
public sealed class BrumoLeagueBoardView : Component, ILazyScrollRectController, IPlayerSaveReloadable
{
    const float ScrollSeconds = 0.75f;

    [Authored] LazyScrollRect m_scroll = null!;
    [Authored] PrefabPool m_rowPool = null!, m_promoteBannerPool = null!, m_demoteBannerPool = null!;
    [Authored] BrumoLeagueEntryRow m_ghostRow = null!;
    [Authored] Tooltip m_rewardTooltip = null!;

    BrumoLeagueTable m_table = new([], BrumoLeagueTier.Bronze, 0, 0);

    /// <summary>The table that was shown before this one, if it is of the same week.</summary>
    BrumoLeagueTable? m_previous;

    string? m_weekId;
    int m_playerIndex = -1, m_boundFrame;
    bool m_snapOnOpenPending = true, m_isInAnimation;

    double ViewHeight => m_scroll.Viewport.Height;

    public override void OnDisable() => m_snapOnOpenPending = true;

    /// <summary>The next table isn't compared with this one, which may be another player's of the same week.</summary>
    public void OnPlayerSaveReset() => m_weekId = null;

    public override void OnLateUpdate()
    {
        m_scroll.UpdateNow();
        m_ghostRow.Owner.SetActive(m_playerIndex >= 0 && m_playerIndex < m_scroll.ItemCount
            && m_scroll.GetItemPosition(m_playerIndex, 1) > m_scroll.Position + ViewHeight);
    }

    public void Show(BrumoLeagueTable table, string? weekId)
    {
        m_previous = weekId == m_weekId && table.Tier == m_table.Tier ? m_table : null;
        (m_table, m_weekId, m_playerIndex, m_boundFrame) = (table, weekId, table.PlayerIndex, Time.Frame);
        m_rewardTooltip.Hide();

        double position = m_scroll.Position;
        m_scroll.SetController(this);
        m_scroll.Refresh();
        if (m_playerIndex < 0) return;

        m_scroll.PrecalculateTotalHeights();
        m_scroll.Position = m_snapOnOpenPending ? OpeningPosition() : position;
        m_snapOnOpenPending = false;
        m_scroll.UpdateNow();
        Bind(m_ghostRow, table[m_playerIndex]!.Value);
    }

    [Callable]
    public void ScrollToPlayer()
    {
        if (!m_isInAnimation && m_playerIndex >= 0) AnimateToPlayerAsync().Forget();
    }

    public int GetItemCount() => m_table.Count;

    public double GetItemHeight(int index, Rect container) => PoolOf(index).Template.Get<Rect>()!.Height;

    public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var pooled = PoolOf(index).Rent();
        (view, viewTransform) = (pooled, pooled.Get<Rect>());
        if (m_table[index] is not { } entry)
        {
            pooled.Get<BrumoLeagueBandBanner>()!.Bind(m_table.Tier);
            return;
        }

        var row = pooled.Get<BrumoLeagueEntryRow>()!;
        int before = Bind(row, entry);

        // Rows that are scrolled into view later have arrived already.
        if (before >= 0 && m_boundFrame == Time.Frame)
            row.ArriveFrom((index - before) * (viewTransform!.Height + m_scroll.Spacing),
                m_previous![before]!.Value.Points != entry.Points);
    }

    public void OnItemInvisible(int index, object view) => PrefabPool.TryReturnInstance((PoolObject)view);

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    PrefabPool PoolOf(int index) =>
        index == m_table.PromoteBannerIndex ? m_promoteBannerPool
        : index == m_table.DemoteBannerIndex ? m_demoteBannerPool : m_rowPool;

    /// <returns>The row's index in the table before; -1 without one.</returns>
    int Bind(BrumoLeagueEntryRow row, BrumoLeagueLobby.Entry entry)
    {
        int before = m_previous?.IndexOf(entry.Id) ?? -1;
        row.Bind(entry, m_table.Tier, m_rewardTooltip);
        row.ShowTrend(before >= 0 ? m_previous![before]!.Value.Rank - entry.Rank : 0);
        return before;
    }

    /// <summary>Where the pinned row is needed, what is to be seen stands above it.</summary>
    double OpeningPosition()
    {
        var anchor = m_table.OpeningAnchor;
        return PositionOf(anchor) + (m_playerIndex > anchor.Index ? m_ghostRow.Get<Rect>()!.Height : 0)
            + m_scroll.Spacing * anchor.Share;
    }

    double PositionOf((int Index, double Share) anchor) =>
        m_scroll.GetItemPosition(anchor.Index, anchor.Share) - ViewHeight * anchor.Share;

    async Promise AnimateToPlayerAsync()
    {
        m_isInAnimation = true;
        try { await m_scroll.AnimateToPosition(PositionOf((m_playerIndex, 0.5)), ScrollSeconds, JTEase.InOutQuad); }
        finally { m_isInAnimation = false; }
    }
}
