using Engine.UI;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The card that warns of the shells that this level would bring.</summary>
public sealed class BrumoLeagueLoseInfo : EventWarningInfo
{
    [Authored] BrumoLeagueTierView m_tierView = null!;
    [Authored] Text m_pointsAtStakeText = null!;

    public override void OnEnable()
    {
        m_tierView.Show(BrumoLeagueService.Instance.DisplayTier);
        m_pointsAtStakeText.Value = $"+{BrumoLeagueService.Instance.PointsAtStake}";
    }
}
