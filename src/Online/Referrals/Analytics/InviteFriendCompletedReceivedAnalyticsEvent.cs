using ZarederIdeve.Contracts.Entities.Referrals;

namespace DorvoBrumo.Referrals.Analytics;

/// <summary>The inviter has learned that a friend counts now.</summary>
public sealed class InviteFriendCompletedReceivedAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendCompletedReceivedAnalyticsEvent(ReferralAttribution referee, string condition, int totalInvites)
    {
        Add("attribution_id", referee.Id);
        Add("invitee_player_id", referee.ReferredPlayerId);
        Add("condition", condition);
        Add("total_invites", totalInvites);
    }

    public override string event_name => "invite_friend_completed_received";
}
