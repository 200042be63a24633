using System.Numerics;
using Core.UI;
using DorvoBrumo.Backend.Save;
using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>The ladder of wins in a row, with a lantern on what the next win earns.</summary>
public sealed class DartNightStreakView : Component, IPlayerSaveReloadable
{
    /// <summary>One for each rung; a longer ladder ends on the last.</summary>
    [Authored] List<Text> m_multiplierTexts = [];

    [Authored] SceneObject m_selectedMultiplier = null!;
    [Authored] Text m_selectedMultiplierText = null!;
    [Authored] RewardHitFeedback m_streakChanged = null!;
    [Authored] float m_moveDuration = 0.6f;

    int? m_shownStreak;
    TweenHandle m_move;

    public void OnPlayerSaveReset() => m_shownStreak = null;

    public void Show(IReadOnlyList<int> ladder, int streak)
    {
        foreach (var (index, label) in m_multiplierTexts.Index()) label.Value = $"x{ladder[Math.Min(index, ladder.Count - 1)]}";
        int rung = Math.Clamp(streak, 0, ladder.Count - 1);
        m_selectedMultiplierText.Value = $"x{ladder[rung]}";

        float x = m_multiplierTexts[Math.Min(rung, m_multiplierTexts.Count - 1)].Owner.LocalPosition.X;
        var way = new Vector3(x - m_selectedMultiplier.LocalPosition.X, 0, 0);
        m_move.Kill();
        if (streak > m_shownStreak && Owner.IsActive)
        {
            m_move = m_selectedMultiplier.JTLocalMoveBy(way, m_moveDuration, JTEase.InOutBack);
            m_streakChanged.PlayHitVfx();
        }
        else
        {
            m_selectedMultiplier.LocalPosition += way;
        }

        m_shownStreak = streak;
    }
}
