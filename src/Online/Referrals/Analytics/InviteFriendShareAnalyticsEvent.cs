namespace DorvoBrumo.Referrals.Analytics;

/// <summary>The player has shared their link.</summary>
public sealed class InviteFriendShareAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendShareAnalyticsEvent(InviteLinkData link, int totalInvites, int claimedSteps)
    {
        Add("inviter_player_id", link.ReferrerPlayerId);
        Add("source", ReferralService.DefaultSource);
        Add("referral_id", link.ReferralId);
        Add("inviter_talven_id", link.InviterTalvenId);
        Add("inviter_appsflyer_id", link.InviterAppsflyerId);
        Add("invite_link", link.InviteLink);
        Add("channel", link.Channel);
        Add("total_invites", totalInvites);
        Add("claimed_steps", claimedSteps);
    }

    public override string event_name => "invite_friend_share";
}
