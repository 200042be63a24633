using Engine.UI.Widgets;

namespace Core.LiveOps.DartNight;

/// <summary>The ranking. While the player's row is further down, a copy of it is pinned to the bottom.</summary>
public sealed class DartNightRankingView : Component
{
    readonly List<DartNightUserEntry> m_userEntries = [];

    [Authored] ScrollView m_leaderboardScroll = null!;
    [Authored] SceneObject m_rowPrefab = null!;
    [Authored] DartNightUserEntry m_ghostRow = null!;
    [Authored] int m_maxRows = 25;

    DartNightUserEntry? m_selfRow;

    public override void OnLateUpdate() =>
        m_ghostRow.Owner.SetActive(m_selfRow == null || m_selfRow.Owner.Position.Y < m_ghostRow.Owner.Position.Y);

    public void Show(List<DartNightLeaderboard.Entry> entries)
    {
        int needed = Math.Min(entries.Count, m_maxRows);
        while (m_userEntries.Count < needed)
            m_userEntries.Add(m_rowPrefab.Clone(m_leaderboardScroll.Content.Owner).Get<DartNightUserEntry>()!);
        foreach (var (index, row) in m_userEntries.Index())
        {
            row.Owner.SetActive(index < needed);
            if (index < needed) row.Bind(entries[index]);
        }

        int self = entries.FindIndex(static entry => entry.IsPlayer);
        m_selfRow = self < needed ? m_userEntries[self] : null;
        m_ghostRow.Bind(entries[self]);
    }
}
