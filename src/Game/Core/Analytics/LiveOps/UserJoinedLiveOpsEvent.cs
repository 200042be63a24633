/*
 * Builds user_joined_liveops from a context, extra parameters and a join method; a null method is
 * reported as "manual".
 */
namespace Core.Analytics.LiveOps;

public sealed class UserJoinedLiveOpsEvent : LiveOpsAnalyticsEventBase
{
    public UserJoinedLiveOpsEvent(LiveOpsContext ctx, string? joinMethod, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("join_method", joinMethod ?? "manual"));
    }

    public override string event_name => "user_joined_liveops";
}
