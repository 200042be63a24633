using DorvoBrumo.Referrals.Analytics;

namespace Core.LiveOps.InviteFriends;

/// <summary>The introduction to the invitations is over.</summary>
public sealed class InviteFriendsTutorialCompleteAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendsTutorialCompleteAnalyticsEvent(int playerLevel) => Add("player_level", playerLevel);

    public override string event_name => "invite_friends_tutorial_complete";

    public override bool SendToThirdParty => false;
}
