using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>A racer in a buggy, with rank, name and score. The player's buggy has a colour of its own.</summary>
public sealed class PowerPlayRacerView : Component
{
    [Authored] RankBadge m_rank = null!;
    [Authored] AvatarView m_avatar = null!;
    [Authored] Text m_nameText = null!, m_scoreText = null!;
    [Authored] Image m_backgroundImage = null!, m_buggyImage = null!;
    [Authored] Sprite m_backgroundDefaultSprite = null!, m_backgroundPlayerSprite = null!;
    [Authored] PowerPlayBuggies m_buggies = null!;

    public void Bind(PowerPlayBoardEntry entry, IReadOnlyList<PowerPlayBoardEntry> board)
    {
        m_rank.Show(entry.Rank);
        (m_nameText.Value, m_scoreText.Value) = (entry.Name ?? "", $"{entry.Score}");
        m_backgroundImage.Sprite = entry.IsPlayer ? m_backgroundPlayerSprite : m_backgroundDefaultSprite;
        m_buggyImage.Sprite = m_buggies.Of(entry, board);
        if (entry.IsPlayer) m_avatar.ShowPlayer();
        else m_avatar.ShowWrapped(entry.IconIndex, 0);
    }
}
