/*
 * Reports a completed step with its rewards and whether it was claimed automatically. Missing ids
 * become empty text and a missing type "step", but a missing index stays nullable.
 */
using Core.Economy;

namespace Core.Analytics.LiveOps;

public sealed class LiveOpsStepCompletedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStepCompletedEvent(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, bool isAutoClaim, IEnumerable<Reward>?
        rewards, string? grantId, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("step_id", stepId ?? ""));
        AddParameter(EventParameter.NullableInt("step_index", stepIndex));
        AddParameter(new("step_type", stepType ?? "step"));
        AddParameter(new("is_auto_claim", isAutoClaim));
        AddRewards(rewards);
        AddParameter(new("grant_id", grantId ?? ""));
    }

    public override string event_name => "liveops_step_completed";

    public override void PrepareForMetaWrite()
    {
        base.PrepareForMetaWrite();
        // Runs for the meta write only, so sample rewards stay out of normal events.
        AddSampleRewards();
    }
}
