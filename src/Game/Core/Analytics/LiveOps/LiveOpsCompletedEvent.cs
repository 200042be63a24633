/*
 * Reports the end of a live event for the player, with result, rank, score and rewards. A missing
 * outcome is sent as "completed", whereas missing numbers and the grant id stay nullable.
 */
using Core.Economy;

namespace Core.Analytics.LiveOps;

public sealed class LiveOpsCompletedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsCompletedEvent(
        LiveOpsContext ctx, bool timeFinished, string? outcome, int? userRank, long? userScore, int? lastStep,
        IEnumerable<Reward>? rewardsGrantedHere, bool rewardPending, string? grantId, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("time_finished", timeFinished));
        AddParameter(new("outcome", outcome ?? "completed"));
        AddParameter(EventParameter.NullableInt("user_rank", userRank));
        AddParameter(EventParameter.NullableInt("user_score", userScore));
        AddParameter(EventParameter.NullableInt("last_step", lastStep));
        AddRewards(rewardsGrantedHere);
        AddParameter(new("reward_pending", rewardPending));
        AddParameter(EventParameter.NullableString("grant_id", grantId));
    }

    public override string event_name => "liveops_completed";

    public override void PrepareForMetaWrite()
    {
        base.PrepareForMetaWrite();
        // Sample rewards are added only for the meta write; a normal event carries just the
        // rewards given to the constructor.
        AddSampleRewards();
    }
}
