using Core.UI;

namespace Core.LiveOps.DailyReward;

/// <summary>
/// The daily cards in the menu, while there is a card to pick or a reward to show. It also clears a finished run.
/// </summary>
public sealed class DailyRewardEventMenuButton : LiveOpsMenuButton<DailyRewardEventService>
{
    /// <summary>The run whose rewards the board queues itself when it closes, so the button needn't offer them.</summary>
    string? m_revealForcedEventId;

    protected override ScreenSlot Opens => Hub.DailyRewardEventUI;

    protected override int BadgeCount => Feature.CanSelectCard || Feature.CanSelectBonusCard ? 1 : 0;

    protected override MenuButtonFace ChooseFace()
    {
        if (UIController.Instance == null) return MenuButtonFace.Hidden;
        bool isScreenOpen = Hub.DailyRewardEventUI.IsShown;
        if (isScreenOpen) m_revealForcedEventId = Feature.ParkPendingRevealRewards ? Feature.EventId : null;
        else if (Feature.HasUnseenResults && !Feature.HasPendingRevealRewards) Feature.AcknowledgeResults();
        if (!Feature.IsUnlocked) return MenuButtonFace.Hidden;

        if (Feature.ParkPendingRevealRewards && !Hub.DailyRewardResults.IsShown && Feature.EventId != m_revealForcedEventId)
            return MenuButtonFace.Result;
        bool isRoundLeft = !Feature.IsResultsFlowInProgress || Feature.HasRoundAhead;
        return isRoundLeft && (Feature.HasActiveEvent || Feature.IsSecondChanceAvailable)
            ? MenuButtonFace.Active : MenuButtonFace.Hidden;
    }

    protected override void OnTapped()
    {
        if (Feature.ParkPendingRevealRewards) MenuFlows.Enqueue<DailyRewardEventEndRewardSequence>();
        else base.OnTapped();
    }

    // The button is hidden in both cases, so such a tap is a fault.
    protected override void OnTappedWhileLocked() => Log.Error("[DailyRewardEventMenuButton]: Service is not unlocked]");

    protected override void OnTappedWithoutPack() => Log.Error("[DailyRewardEventMenuButton]: Not ready]");
}
