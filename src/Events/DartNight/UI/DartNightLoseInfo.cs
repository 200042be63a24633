using Engine.UI;

namespace Core.LiveOps.DartNight;

/// <summary>The card that warns of losing the streak, and with it the multiplier.</summary>
public sealed class DartNightLoseInfo : EventWarningInfo
{
    [Authored] Text m_multiplierText = null!;
    [Authored] LocalizedText m_streakText = null!;

    public override void OnEnable()
    {
        m_multiplierText.Value = $"x{DartNightService.Instance.CurrentMultiplier}";
        m_streakText.SetVariable("n", DartNightService.Instance.StreakWins);
        m_streakText.Key = "dart_night.warning.streak";
    }
}
