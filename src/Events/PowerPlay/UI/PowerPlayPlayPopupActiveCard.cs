namespace Core.LiveOps.PowerPlay;

/// <summary>The running session in the play popup: its time, and the racers side by side.</summary>
public sealed class PowerPlayPlayPopupActiveCard : Component
{
    readonly List<PowerPlayPlayPopupEntry> m_entries = [];

    [Authored] CountdownView m_sessionCountdown = null!;
    [Authored] SceneObject m_entryContainer = null!, m_entryPrefab = null!;

    /// <summary>A larger field shows its first racers, and the player in the last place.</summary>
    [Authored] int m_maxEntries = 5;

    static PowerPlayEventController Race => PowerPlayEventController.Instance;

    public override void OnEnable()
    {
        Race.Changed += Refresh;
        Refresh();
    }

    public override void OnDisable() => Race.Changed -= Refresh;

    void Refresh()
    {
        m_sessionCountdown.ShowRemaining(Race.SessionRemainingMs);
        var board = Race.GetLeaderboard();
        int rivals = 0;
        var shown = board.Where(entry => entry.IsPlayer || ++rivals < m_maxEntries).ToList();
        while (m_entries.Count < shown.Count) m_entries.Add(m_entryPrefab.Clone(m_entryContainer).Get<PowerPlayPlayPopupEntry>()!);
        foreach (var (index, view) in m_entries.Index())
        {
            view.Owner.SetActive(index < shown.Count);
            if (index < shown.Count) view.Bind(shown[index], board, isFirst: index == 0, isLast: index == shown.Count - 1);
        }
    }
}
