using Engine.UI;

namespace Core.LiveOps.RoadRunner;

/// <summary>The card that warns of losing the wins on the present step.</summary>
public sealed class RoadRunnerLoseInfo : EventWarningInfo
{
    [Authored] Text m_stepProgressText = null!;
    [Authored] Text? m_streakText;

    public override void OnEnable()
    {
        if (!RoadRunnerFeature.Enabled) return;
        var run = RoadRunnerEventController.Instance;
        if (m_streakText != null) m_streakText.Value = $"{run.ConsecutiveWins}";
        m_stepProgressText.Value = $"{run.ConsecutiveWins}/{run.Ladder.RequiredAt(run.CurrentStep)}";
    }
}
