using DorvoBrumo.Referrals.Analytics;

namespace Core.LiveOps.InviteFriends;

/// <summary>The introduction to the invitations has begun.</summary>
public sealed class InviteFriendsTutorialStartAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendsTutorialStartAnalyticsEvent(int playerLevel) => Add("player_level", playerLevel);

    public override string event_name => "invite_friends_tutorial_start";

    public override bool SendToThirdParty => false;
}
