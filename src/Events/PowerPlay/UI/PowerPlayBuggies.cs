using Core.UI;
using Engine.Drawing;

namespace Core.LiveOps.PowerPlay;

/// <summary>Who drives which buggy, and with what face.</summary>
public sealed class PowerPlayBuggies : DataAsset
{
    [Authored] Sprite m_player = null!;
    [Authored] List<Sprite> m_rivals = [];

    /// <summary>Rivals go by the order of their icon numbers, so each keeps its colour however the ranks change.</summary>
    public Sprite Of(PowerPlayBoardEntry entry, IReadOnlyList<PowerPlayBoardEntry> board) =>
        entry.IsPlayer
            ? m_player
            : m_rivals[board.Count(other => !other.IsPlayer && other.IconIndex < entry.IconIndex) % m_rivals.Count];

    /// <summary>
    /// The same board, on which nobody looks like somebody else. The order of the names decides, so everybody keeps their face
    /// during a race, on every screen.
    /// </summary>
    public static List<PowerPlayBoardEntry> WithOwnFaces(IReadOnlyList<PowerPlayBoardEntry> board)
    {
        List<PowerPlayBoardEntry> racers = [.. board];
        int[] order = [.. Enumerable.Range(0, board.Count)
            .OrderBy(index => !board[index].IsPlayer).ThenBy(index => board[index].Name, StringComparer.Ordinal)];
        var icons = AssetResourceManager.DistinctIcons(order.Select(index => board[index].IconIndex));
        foreach (var (index, icon) in order.Zip(icons)) racers[index] = racers[index] with { IconIndex = icon };
        return racers;
    }
}
