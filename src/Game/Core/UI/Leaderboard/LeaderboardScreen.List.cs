/*
 * Drives the lazily filled list. Bind takes the finished entries, finds the player's own, fills
 * the ghost row and the podium and rebuilds the list; the scroll rect then calls back for counts,
 * heights and rows, which come from a pool. OnLateUpdate refits the rows and updates the scroll
 * before it places the podium and decides on the ghost and the buttons, since these depend on the
 * new position. SetUpList makes this object the list's controller and belongs before the first
 * Bind.
 */
using System.Numerics;
using Engine.UI;
using Engine.UI.Widgets;
using Foundation.UIComponents;

namespace Core.UI;

/// <summary>
/// The podium, the rows, the pinned copy of the player's row (shown until the real one scrolls into view), and the scroll
/// buttons.
/// </summary>
public sealed partial class LeaderboardScreen : ILazyScrollRectController
{
    const float ScrollSeconds = 0.75f;

    /// <summary>A list that scrolls less than this needs no buttons.</summary>
    const double LeastRange = 5;

    const double EndTolerance = 0.001;

    [Authored] LazyScrollRect m_scroll = null!;
    [Authored] PrefabPool m_rowPool = null!;
    [Authored] LeaderboardUserEntry m_ghostRow = null!;
    [Authored] Button m_scrollTopButton = null!;
    [Authored] Button m_scrollBottomButton = null!;

    /// <summary>Stands in the list's upper padding, and scrolls away with the rows.</summary>
    [Authored] Rect m_podium = null!;

    /// <summary>In rank order.</summary>
    [Authored] List<LeaderboardWinner> m_winners = [];

    List<LeaderboardUserEntry.Entry> m_entries = [];
    /// <summary>
    /// -1 when the player has no row; the ghost then stays hidden and ScrollToSelf does nothing.
    /// </summary>
    int m_selfIndex = -1;
    LeaderboardUserEntry? m_selfRow;
    /// <summary>
    /// A count and not a flag, because a second scroll can start before the first has ended.
    /// </summary>
    int m_runningAnimations;

    /// <summary>Rows shrink with a list that is narrower than the screens are laid out for, and never grow.</summary>
    float m_fitScale = 1;

    /// <summary>
    /// Negative when the rows don't fill the viewport; both buttons are hidden then.
    /// </summary>
    double Range => m_scroll.GetTotalHeight() - m_scroll.Viewport.Height;

    public override void OnLateUpdate()
    {
        // Refitting rebuilds the list with other heights, which would spoil the target of a
        // running scroll, so it waits.
        if (m_runningAnimations == 0 && m_entries.Count > 0) FitRows();
        m_scroll.UpdateNow();
        m_podium.AnchoredPosition = new Vector2(0, (float)m_scroll.Position);
        m_ghostRow.Owner.SetActive(m_selfIndex >= 0 && IsOwnRowBelowGhost());
        if (m_runningAnimations > 0) return;
        m_scrollTopButton.Owner.SetActive(Range > LeastRange && m_scroll.Position > EndTolerance);
        m_scrollBottomButton.Owner.SetActive(Range > LeastRange && m_scroll.Position < Range - EndTolerance);
    }

    [Callable]
    public void ScrollToSelf()
    {
        if (m_selfIndex < 0 || Range <= 0) return;
        // Brings the row's middle to the viewport's middle: a middle at 1000 in a viewport 600
        // high gives 700. Rows near the top give a negative value, which the clamp turns into 0.
        double target = m_scroll.GetItemPosition(m_selfIndex, 0.5) - m_scroll.Viewport.Height / 2;
        ScrollAsync(Math.Clamp(target, 0, Range)).Forget();
    }

    [Callable]
    public void OnScrollTopClicked()
    {
        // Hidden here because OnLateUpdate leaves the buttons alone while a scroll runs.
        m_scrollTopButton.Owner.SetActive(false);
        ScrollAsync(0).Forget();
    }

    [Callable]
    public void OnScrollBottomClicked()
    {
        m_scrollBottomButton.Owner.SetActive(false);
        ScrollAsync(Range).Forget();
    }

    public int GetItemCount() => m_entries.Count;

    /// <summary>
    /// Scales row and spacing together, then takes off the spacing that the list adds unscaled.
    /// With height 100, spacing 10 and scale 0.5 an item is 45 high, so rows repeat every 55, half
    /// of 110.
    /// </summary>
    public double GetItemHeight(int index, Rect container) =>
        (m_scroll.Spacing + m_ghostRow.Rect.Height) * m_fitScale - m_scroll.Spacing;

    public void OnItemVisible(int index, out object? view, out Rect? viewTransform)
    {
        var pooled = m_rowPool.Rent();
        var row = pooled.Get<LeaderboardUserEntry>()!;
        row.Bind(m_entries[index]);
        row.Owner.LocalScale = new Vector3(m_fitScale, m_fitScale, 1);
        if (index == m_selfIndex) m_selfRow = row;
        (view, viewTransform) = (pooled, row.Rect);
    }

    public void OnItemInvisible(int index, object view)
    {
        // The view may soon show another player, so it must no longer pass for the player's own
        // row.
        if (index == m_selfIndex) m_selfRow = null;
        m_rowPool.TryReturn((PoolObject)view);
    }

    public void OnVisibleItemIndexChanged(object view, int oldIndex, int newIndex) { }

    void SetUpList()
    {
        m_scroll.SetController(this);
        if (m_rowPool.Template.AutoReturnAfterMs < 0) return;
        Log.Error("[Leaderboard] Row pool template has AutoReturnAfterMs >= 0; rows will vanish while scrolled into view. " +
            "Set the template's AutoReturnAfterMs to -1.", this);
    }

    void Bind(List<LeaderboardUserEntry.Entry> entries)
    {
        (m_entries, m_selfIndex, m_selfRow) = (entries, entries.FindIndex(static entry => entry.IsSelf), null);
        if (m_selfIndex >= 0) m_ghostRow.Bind(entries[m_selfIndex]);
        BindPodium();
        RebuildList();
        Log.Message($"[Leaderboard] Bind: {entries.Count} entries, selfIndex={m_selfIndex}, total={m_scroll.GetTotalHeight():0}.");
    }

    void FitRows()
    {
        float scale = MathF.Min(1, m_scroll.Viewport.Width / Canvas.Of(Owner)!.Root.ReferenceSize.X);
        if (MathF.Abs(scale - m_fitScale) < 0.001f) return;
        m_fitScale = scale;
        m_ghostRow.Owner.LocalScale = m_podium.Owner.LocalScale = new Vector3(scale, scale, 1);
        RebuildList();
    }

    void RebuildList()
    {
        m_scroll.Refresh();
        m_scroll.PrecalculateTotalHeights();
    }

    void BindPodium()
    {
        m_podium.Owner.SetActive(m_entries.Count > 0);
        for (int i = 0; i < m_winners.Count; i++)
        {
            m_winners[i].Owner.SetActive(i < m_entries.Count);
            if (i < m_entries.Count) m_winners[i].Bind(m_entries[i]);
        }
    }

    bool IsOwnRowBelowGhost()
    {
        // Without a view of the own row only the list knows on which side it lies; a positive
        // direction means further down.
        if (m_selfRow == null) return m_selfIndex < m_scroll.ItemCount && m_scroll.GetItemDirection(m_selfIndex) > 0;
        var ghost = m_ghostRow.Rect;
        var top = m_selfRow.Owner.ToWorld(new Vector3(0, m_selfRow.Rect.Area.Max.Y, 0));
        // Compares top edges in the ghost's space, with one unit of tolerance: if the ghost's top
        // is at 50, it goes once the real row's top reaches 49.
        return ghost.Owner.ToLocal(top).Y < ghost.Area.Max.Y - 1;
    }

    async Promise ScrollAsync(double position)
    {
        m_runningAnimations++;
        // The count has to fall even when the scroll fails, or the buttons and the fitting would
        // stay frozen.
        try { await m_scroll.AnimateToPosition(position, ScrollSeconds, JTEase.InOutQuad); }
        finally { m_runningAnimations--; }
    }
}
