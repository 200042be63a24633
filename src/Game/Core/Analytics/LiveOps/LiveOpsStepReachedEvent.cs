/*
 * Builds the liveops_step_reached event: the base constructor gets the context and extra
 * parameters first, then this one adds the step's own fields.
 */
namespace Core.Analytics.LiveOps;

public sealed class LiveOpsStepReachedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStepReachedEvent(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, long? target, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("step_id", stepId ?? ""));
        AddParameter(EventParameter.NullableInt("step_index", stepIndex));
        // Only null becomes "step"; an empty string is sent as it is.
        AddParameter(new("step_type", stepType ?? "step"));
        AddParameter(EventParameter.NullableInt("target", target));
    }

    public override string event_name => "liveops_step_reached";
}
