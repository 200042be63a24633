using DorvoBrumo.Referrals.Analytics;

namespace Core.LiveOps.InviteFriends;

/// <summary>The player has closed the screen of the invitations.</summary>
public sealed class InviteFriendsClosedAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendsClosedAnalyticsEvent(double timeOnScreen, bool shared, int claimedSteps, int totalInvites)
    {
        AddParameter(new("time_on_screen", Math.Round(timeOnScreen, 2)));
        Add("shared", shared);
        Add("claimed_steps", claimedSteps);
        Add("total_invites", totalInvites);
    }

    public override string event_name => "invite_friends_closed";

    public override bool SendToThirdParty => false;
}
