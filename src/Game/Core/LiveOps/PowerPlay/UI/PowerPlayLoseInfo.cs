using Core.Gameplay;
using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>The card that warns of the points that this level would bring, with the player's standing and the time left.</summary>
public sealed class PowerPlayLoseInfo : EventWarningInfo
{
    [Authored] Text m_rankProgressText = null!, m_scoreText = null!, m_pointsAtStakeText = null!;

    /// <summary>For a card that shows the rank alone.</summary>
    [Authored] Text? m_rankText;

    [Authored] CountdownView m_sessionCountdown = null!;

    public override void OnEnable()
    {
        var race = PowerPlayEventController.Instance;
        var difficulty = LevelController.Instance != null ? LevelController.Instance.CurrentDifficulty : LevelDifficulty.Normal;
        if (m_rankText != null) m_rankText.Value = race.IsSessionLive ? $"{race.PlayerRank}" : "";
        m_rankProgressText.Value = race.IsSessionLive ? $"{race.PlayerRank}/{race.BotCount + 1}" : "";
        m_scoreText.Value = $"{race.SessionScore}";
        m_pointsAtStakeText.Value = $"x{race.PointsForDifficulty(difficulty)}";
        m_sessionCountdown.ShowRemaining(race.SessionRemainingMs);
    }
}
