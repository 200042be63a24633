using System.Numerics;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>A racer's card in the play popup. Those at the ends of the line are rounded on their outer side.</summary>
public sealed class PowerPlayPlayPopupEntry : Component
{
    [Authored] PowerPlayRacerView m_racer = null!;
    [Authored] Image m_backgroundImage = null!;

    /// <summary>Rounded on the right; the first card mirrors them.</summary>
    [Authored] Sprite m_cornerBackground = null!, m_cornerSelfBackground = null!;

    public void Bind(PowerPlayBoardEntry entry, IReadOnlyList<PowerPlayBoardEntry> board, bool isFirst, bool isLast)
    {
        m_racer.Bind(entry, board);
        if (isFirst || isLast) m_backgroundImage.Sprite = entry.IsPlayer ? m_cornerSelfBackground : m_cornerBackground;
        m_backgroundImage.Owner.LocalScale = new Vector3(isFirst && !isLast ? -1 : 1, 1, 1);
    }
}
