/*
 * Reports the start of a live event, with only the shared parameters.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsStartEvent(LiveOpsContext ctx, LiveOpsParams? p) : LiveOpsAnalyticsEventBase(ctx, p)
{
    public override string event_name => "liveops_start";
}
