using DorvoBrumo.Referrals.Analytics;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.LiveOps.InviteFriends;

/// <summary>An invited player is being greeted.</summary>
public sealed class InviteFriendsWelcomeOpenAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendsWelcomeOpenAnalyticsEvent(ReferralReferrerProfile? inviter, int conditionLevel)
    {
        Add("has_inviter_name", !string.IsNullOrWhiteSpace(inviter?.Username));
        Add("inviter_player_id", inviter?.PlayerId);
        Add("condition_level", conditionLevel);
    }

    public override string event_name => "invite_friends_welcome_open";

    public override bool SendToThirdParty => false;
}
