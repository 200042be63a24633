using System.Numerics;
using Core.UI;
using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The rules in three pictures, which come in one after the other.</summary>
public sealed class BrumoLeagueInfoPopup : Popup
{
    [Authored] BrumoLeagueTierView m_tierView = null!;

    /// <summary>By difficulty.</summary>
    [Authored] List<Text> m_pointTexts = [];

    [Authored] List<SceneObject> m_steps = [];

    /// <summary>Seconds between two steps: on the first showing, and on later ones.</summary>
    [Authored] float m_introStepSeconds = 0.7f, m_stepSeconds = 0.08f;

    protected override void OnOpen()
    {
        var league = BrumoLeagueService.Instance;
        m_tierView.Show(league.DisplayTier);
        foreach (var (difficulty, text) in m_pointTexts.Index()) text.Value = $"+{league.PointsFor((LevelDifficulty)difficulty)}";
        foreach (var (index, step) in m_steps.Index())
        {
            step.LocalScale = Vector3.Zero;
            _ = step.JTScale(Vector3.One, 0.34f, JTEase.OutBack)
                .SetDelay(index * (league.NeedsIntro ? m_introStepSeconds : m_stepSeconds));
        }
    }
}
