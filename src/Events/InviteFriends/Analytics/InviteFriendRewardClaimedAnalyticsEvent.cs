using Core.Economy;

namespace DorvoBrumo.Referrals.Analytics;

/// <summary>A step of the ladder was paid.</summary>
public sealed class InviteFriendRewardClaimedAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendRewardClaimedAnalyticsEvent(
        InviteFriendsConfig config, string? playerId, int step, int totalInvites, IReadOnlyList<Reward> rewards)
    {
        Add("condition", config.Condition);
        Add("inviter_player_id", playerId);
        Add("inviter_talven_id", OwnTalvenId);
        Add("step_index", step);
        Add("step_target", config.GetCumulativeTarget(step));
        Add("step_size", config.GetStep(step).Size);
        Add("total_invites", totalInvites);
        Add("reward_type", rewards.Count > 0 ? rewards[0].Type.ToString().ToLowerInvariant() : null);
        Add("reward_amount", rewards.Count > 0 ? rewards[0].Amount : 0);
        Add("rewards", string.Join('|', rewards.Select(static reward => $"{reward.Type}:{reward.Amount}")).ToLowerInvariant());
        Add("is_prestige", step >= config.StepCount);
    }

    public override string event_name => "invite_friend_reward_claimed";
}
