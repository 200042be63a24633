using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>A rank on a disc of gold, silver, bronze or plain blue.</summary>
public sealed class RankBadge : Component
{
    [Authored] Image m_rankImage = null!;
    [Authored] Text m_rankText = null!;

    /// <summary>From rank 1 down; the last serves all further ranks.</summary>
    [Authored] List<RankVisual> m_visuals = [];

    /// <summary>Marks the player's own row in a ranking, whatever its rank.</summary>
    [Authored] RankVisual m_ownVisual = null!;

    (int Rank, bool IsOwn) m_shown;

    public void Show(int rank, bool isOwn = false)
    {
        if ((rank, isOwn) == m_shown) return;
        m_shown = (rank, isOwn);
        var visual = isOwn ? m_ownVisual : rank >= 1 && rank <= m_visuals.Count ? m_visuals[rank - 1] : m_visuals[^1];
        (m_rankImage.Sprite, m_rankText.Style, m_rankText.Value) = (visual.BgSprite, visual.Lettering, $"{rank}");
    }

    public sealed class RankVisual
    {
        [Authored] public Sprite BgSprite { get; set; } = null!;

        [Authored] public TextStyle Lettering { get; set; } = null!;
    }
}
