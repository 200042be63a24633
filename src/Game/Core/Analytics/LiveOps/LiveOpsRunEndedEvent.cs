/*
 * Reports the end of one run with its score, rank and last step, which stay nullable. A missing
 * outcome is sent as "completed", as in the event's completion report.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsRunEndedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsRunEndedEvent(
        LiveOpsContext ctx, string? outcome, long? userScore, int? userRank, int? lastStep, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("outcome", outcome ?? "completed"));
        AddParameter(EventParameter.NullableInt("user_score", userScore));
        AddParameter(EventParameter.NullableInt("user_rank", userRank));
        AddParameter(EventParameter.NullableInt("last_step", lastStep));
    }

    public override string event_name => "liveops_run_ended";
}
