using Core.Texts;
using Core.UI;

namespace Core.LiveOps.PowerPlay;

/// <summary>The race in the menu: an invitation, the session's time and the player's rank, a result, or the pause.</summary>
public sealed class PowerPlayEventButton : LiveOpsMenuButton<PowerPlayEventController>
{
    [Authored] RankBadge m_rankBadge = null!;
    [Authored] SceneObject m_resultBadge = null!;

    protected override ScreenSlot Opens => Feature.IsSessionLive || Feature.NeedsResolve ? Hub.PowerPlayUI : Hub.PowerPlayStartPopupUI;

    protected override bool HasResult => Feature.HasResult || Feature.IsSessionExpired;
    protected override string? Caption => Feature.CanStartSession ? Loc.Get("power_play.start") : null;
    protected override int PointsToCollect => Feature.IsSessionLive ? Feature.LastWinPoints : 0;

    /// <summary>
    /// Before a launch's first level, the button isn't shown merely for a pause left over from a day that has ended.
    /// </summary>
    protected override MenuButtonFace ChooseFace() =>
        LiveOpsSessionPhase.IsInitial && Feature.IsUnlocked && !Feature.IsWindowLive && !Feature.IsSessionLive && !HasResult
            ? MenuButtonFace.Hidden
            : base.ChooseFace();

    protected override void OnRefreshed()
    {
        if (Face is MenuButtonFace.Hidden or MenuButtonFace.Locked) return;
        m_resultBadge.SetActive(Feature.NeedsResultPresentation);
        bool hasRank = Feature.IsSessionLive || Feature.NeedsResolve;
        m_rankBadge.Owner.SetActive(hasRank);
        if (hasRank) m_rankBadge.Show(Feature.IsSessionLive ? Feature.PlayerRank : Feature.ResolveRank);
    }

    protected override void OnTapped()
    {
        Feature.Tick();
        if (Feature.HasResult) LiveOpsSessionPhase.MarkPlayerResolve(PowerPlayEventController.QueueKey);
        if (Feature.NeedsResultPresentation && !Feature.NeedsResolve) MenuFlows.Enqueue<PowerPlayResultSequence>(isForced: true);
        else base.OnTapped();
    }
}
