using Core.Economy;
using Core.UI;

namespace Core.LiveOps.DailyTask;

/// <summary>The daily tasks in the menu: time left, and how many tasks wait to be claimed.</summary>
public sealed class DailyTaskMenuButton : LiveOpsMenuButton<DailyTaskService>
{
    protected override ScreenSlot Opens => Hub.DailyTaskUI;

    protected override bool HasResult => Feature.HasUnseenResults && !Hub.DailyTaskResults.IsShown;

    protected override int BadgeCount => Feature.HasActiveEvent ? Feature.ClaimableTaskCount : 0;

    public override Promise PlayLevelWinCollectAsync()
    {
        Refresh();
        if (!Hub.PlayPopup.IsShown) Feature.AnnounceNewCompletions(AnnouncementSource.BackToMainFromLevel);
        return Promise.Resolved();
    }

    protected override void OnTapped()
    {
        base.OnTapped();
        if (Feature.HasUnseenResults && Opens.IsShown) LiveOpsSessionPhase.MarkPlayerResolve(DailyTaskService.QueueKey);
    }
}
