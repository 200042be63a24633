using Engine.UI;

namespace Core.UI;

/// <summary>Shows the streak of won levels and its progress towards the extra balls.</summary>
public sealed class WinStreakView : Component
{
    public const int FullStreak = 5;

    [Authored] IntVariable m_winStreak = null!;
    [Authored] SizeDeltaProgressBar m_progressBar = null!;
    [Authored] Text m_winStreakText = null!;

    public override void OnEnable() => UpdateWinStreak();

    public void UpdateWinStreak()
    {
        int streak = m_winStreak.Value;
        m_progressBar.SetProgress((float)streak / FullStreak, 0, animated: streak < FullStreak);
        m_winStreakText.Value = $"{streak}/{FullStreak}";
    }
}
