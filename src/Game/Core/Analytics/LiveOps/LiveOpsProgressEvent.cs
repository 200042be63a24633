/*
 * Reports progress in a live event as the total and the change, with a nullable id for the game
 * that brought it.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsProgressEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsProgressEvent(LiveOpsContext ctx, long progress, long delta, string? gameGuid, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("progress", progress));
        AddParameter(new("progress_delta", delta));
        AddParameter(EventParameter.NullableString("game_guid", gameGuid));
    }

    public override string event_name => "liveops_progress";
}
