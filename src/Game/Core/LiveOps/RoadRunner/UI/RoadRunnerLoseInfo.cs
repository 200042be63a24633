using Engine.UI;

namespace Core.LiveOps.RoadRunner;

/// <summary>The card that warns of losing the wins on the present step.</summary>
public sealed class RoadRunnerLoseInfo : EventWarningInfo
{
    [Authored] Text m_stepProgressText = null!;

    public override void OnEnable()
    {
        if (!RoadRunnerEventController.HasInstance) return;
        var run = RoadRunnerEventController.Instance;
        m_stepProgressText.Value = $"{run.ConsecutiveWins}/{run.Ladder.RequiredAt(run.CurrentStep)}";
    }
}
