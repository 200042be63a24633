/*
 * Reports that a live event's start popup was opened, with the shared popup values from AddPopup.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsStartPopupOpenEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStartPopupOpenEvent(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddPopup(viewType, openMethod, hasAnimation, isTutorial);
    }

    public override string event_name => "liveops_start_popup_open";
}
