/*
 * Reports that the player closed a live event's start popup. The popup values come from the shared
 * AddPopup, followed by whether the animation had finished.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsStartPopupCloseClickedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStartPopupCloseClickedEvent(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, bool
        isAnimationFinished, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddPopup(viewType, openMethod, hasAnimation, isTutorial);
        AddParameter(new("is_animation_finished", isAnimationFinished));
    }

    public override string event_name => "liveops_start_popup_close_button_clicked";
}
