/*
 * Reports a button press in a live event's view. A missing view counts as "main" and a missing
 * button as empty text, while the ad attempt stays nullable.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsButtonClickedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsButtonClickedEvent(
        LiveOpsContext ctx, string? viewType, string? button, string? adAttemptId, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("view_type", viewType ?? "main"));
        AddParameter(new("button", button ?? ""));
        AddParameter(EventParameter.NullableString("ad_attempt_id", adAttemptId));
    }

    public override string event_name => "liveops_button_clicked";
}
