using Core.UI;

namespace Core.LiveOps.DartNight;

/// <summary>The darts in the menu: time left, the player's rank, and the steps that wait to be claimed.</summary>
public sealed class DartNightMenuButton : LiveOpsMenuButton<DartNightService>
{
    [Authored] RankBadge m_rankBadge = null!;

    protected override ScreenSlot Opens => Feature.NeedsStartIntro ? Hub.DartNightStartPopup : Hub.DartNightUI;

    protected override bool HasResult => Feature.HasUnseenResults && !Feature.ResultsClaimPending;

    protected override int BadgeCount => Feature.HasActiveEvent ? Feature.GetClaimableSteps().Count : 0;

    protected override int PointsToCollect => Feature.NeedsStartIntro ? 0 : Feature.LastWinPoints;

    /// <summary>Rewards follow the flight, and the player isn't to start a level in between.</summary>
    public override bool WillBlockInput() => Face == MenuButtonFace.Active && PointsToCollect > 0 && BadgeCount > 0;

    protected override void OnRefreshed()
    {
        bool hasRank = Face is MenuButtonFace.Active or MenuButtonFace.Result;
        m_rankBadge.Owner.SetActive(hasRank);
        if (hasRank) m_rankBadge.Show(Feature.GetPlayerRank());
    }

    protected override void OnTapped()
    {
        base.OnTapped();
        if (Feature.HasUnseenResults && Hub.DartNightUI.IsShown) LiveOpsSessionPhase.MarkPlayerResolve(DartNightService.QueueKey);
    }

    protected override void OnCollected() => MenuFlows.Enqueue<DartNightRewardSequence>(isForced: true);
}
