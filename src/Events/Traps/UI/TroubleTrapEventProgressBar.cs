using Core.Texts;
using Engine.UI;

namespace Core.LiveOps.Traps;

/// <summary>The ring of a run's wins, with their number on a plate.</summary>
public sealed class TroubleTrapEventProgressBar : CircularProgressBar
{
    [Authored] Rect m_plate = null!;
    [Authored] float m_countWidth = 76, m_completedWidth = 170;

    public void Snap(int wins, int requiredWins)
    {
        int target = Math.Max(1, requiredWins), shown = Math.Clamp(wins, 0, target);
        m_plate.Width = m_countWidth;
        SetMaxProgress(target);
        SetProgress((float)shown / target, shown, animated: false);
    }

    public void SetCompleted()
    {
        m_plate.Width = m_completedWidth;
        m_plate.Owner.GetBelow<Text>(includeInactive: true)!.Value = Loc.Get("common.completed");
    }
}
