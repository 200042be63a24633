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

    int m_shownRank;

    public void Show(int rank)
    {
        if (rank == m_shownRank) return;
        var visual = rank >= 1 && rank <= m_visuals.Count ? m_visuals[rank - 1] : m_visuals[^1];
        (m_shownRank, m_rankImage.Sprite, m_rankText.Style, m_rankText.Value) = (rank, visual.BgSprite, visual.Lettering, $"{rank}");
    }

    public sealed class RankVisual
    {
        [Authored] public Sprite BgSprite { get; set; } = null!;

        [Authored] public TextStyle Lettering { get; set; } = null!;
    }
}
