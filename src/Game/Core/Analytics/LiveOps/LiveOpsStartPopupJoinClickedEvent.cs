/*
 * Reports a click on the join button of a live event's start popup, with the shared popup values
 * from AddPopup.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsStartPopupJoinClickedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStartPopupJoinClickedEvent(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddPopup(viewType, openMethod, hasAnimation, isTutorial);
    }

    public override string event_name => "liveops_start_popup_join_button_clicked";
}
