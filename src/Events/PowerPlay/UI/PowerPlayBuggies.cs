using Engine.Drawing;

namespace Core.LiveOps.PowerPlay;

/// <summary>Who drives which buggy.</summary>
public sealed class PowerPlayBuggies : DataAsset
{
    [Authored] Sprite m_player = null!;
    [Authored] List<Sprite> m_rivals = [];

    /// <summary>Rivals go by the order of their icon numbers, so each keeps its colour however the ranks change.</summary>
    public Sprite Of(PowerPlayBoardEntry entry, IReadOnlyList<PowerPlayBoardEntry> board) =>
        entry.IsPlayer
            ? m_player
            : m_rivals[board.Count(other => !other.IsPlayer && other.IconIndex < entry.IconIndex) % m_rivals.Count];
}
