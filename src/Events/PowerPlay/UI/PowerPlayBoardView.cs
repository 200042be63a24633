using Engine.UI;
using Engine.UI.Layout;
using Engine.UI.Widgets;

namespace Core.LiveOps.PowerPlay;

/// <summary>The lanes in the order of the ranks. While the player's is scrolled out below, a copy is pinned to the foot.</summary>
public sealed class PowerPlayBoardView : Component
{
    readonly List<PowerPlayUserEntry> m_rows = [];

    [Authored] ScrollView m_boardScroll = null!;
    [Authored] SceneObject m_rowPrefab = null!;
    [Authored] PowerPlayUserEntry m_ghostRow = null!;
    [Authored] Tooltip m_rewardTooltip = null!;

    IReadOnlyList<PowerPlayBoardEntry> m_board = [];
    int m_selfIndex = -1, m_courseLength;

    public override void OnEnable()
    {
        m_boardScroll.Stop();
        m_boardScroll.Content.AnchoredPosition = default;
    }

    public override void OnLateUpdate()
    {
        bool isBelow = m_selfIndex >= 0 && m_rows[m_selfIndex].Get<Rect>()!.WorldCenter.Y < m_ghostRow.Get<Rect>()!.WorldCenter.Y;
        if (isBelow == m_ghostRow.Owner.ActiveSelf) return;
        m_ghostRow.Owner.SetActive(isBelow);
        BindGhostRow();
    }

    /// <summary>Resizes the board to end above the given panel; its top stays.</summary>
    public void EndAbove(Rect panel)
    {
        var rect = Get<Rect>()!;
        rect.OffsetMin = rect.OffsetMin with { Y = panel.OffsetMax.Y };
    }

    public void Show(IReadOnlyList<PowerPlayBoardEntry> board)
    {
        (m_board, m_selfIndex, m_courseLength) = (board, -1, PowerPlayEventController.Instance.GetCourseLength());
        while (m_rows.Count < board.Count) m_rows.Add(m_rowPrefab.Clone(m_boardScroll.Content.Owner).Get<PowerPlayUserEntry>()!);
        foreach (var (index, row) in m_rows.Index())
        {
            row.Owner.SetActive(index < board.Count);
            if (index >= board.Count) continue;
            row.Bind(board[index], board, m_courseLength, m_rewardTooltip);
            if (board[index].IsPlayer) m_selfIndex = index;
        }

        Layouts.RebuildNow(m_boardScroll.Content);
        BindGhostRow();
    }

    void BindGhostRow()
    {
        if (m_selfIndex >= 0 && m_ghostRow.Owner.ActiveSelf)
            m_ghostRow.Bind(m_board[m_selfIndex], m_board, m_courseLength, m_rewardTooltip);
    }
}
