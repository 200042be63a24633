/*
 * Reports the start of a run, with only the shared parameters.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsRunStartedEvent(LiveOpsContext ctx, LiveOpsParams? p) : LiveOpsAnalyticsEventBase(ctx, p)
{
    public override string event_name => "liveops_run_started";
}
