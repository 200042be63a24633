using Core.Gameplay;
using Engine.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>The card that warns of the points that this level would bring, with the player's standing and the time left.</summary>
public sealed class PowerPlayLoseInfo : EventWarningInfo
{
    [Authored] RankBadge m_rank = null!;
    [Authored] Text m_scoreText = null!, m_pointsAtStakeText = null!;
    [Authored] CountdownView m_sessionCountdown = null!;

    public override void OnEnable()
    {
        var race = PowerPlayEventController.Instance;
        var difficulty = LevelController.Instance != null ? LevelController.Instance.CurrentDifficulty : LevelDifficulty.Normal;
        m_rank.Owner.SetActive(race.IsSessionLive);
        if (race.IsSessionLive) m_rank.Show(race.PlayerRank);
        m_scoreText.Value = $"{race.SessionScore}";
        m_pointsAtStakeText.Value = $"+{race.PointsForDifficulty(difficulty)}";
        m_sessionCountdown.ShowRemaining(race.SessionRemainingMs);
    }
}
