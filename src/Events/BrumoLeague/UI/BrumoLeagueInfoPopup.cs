using Core.UI;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The rules, with the shells and points of the player's league.</summary>
public sealed class BrumoLeagueInfoPopup : Popup
{
    [Authored] BrumoLeagueTierView m_tierView = null!;

    /// <summary>By difficulty.</summary>
    [Authored] List<Text> m_pointTexts = [];

    protected override void OnOpen()
    {
        var league = BrumoLeagueService.Instance;
        m_tierView.Show(league.DisplayTier);
        foreach (var (difficulty, text) in m_pointTexts.Index()) text.Value = $"+{league.PointsFor((LevelDifficulty)difficulty)}";
    }
}
