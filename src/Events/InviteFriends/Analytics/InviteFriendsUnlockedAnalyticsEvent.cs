using DorvoBrumo.Referrals.Analytics;

namespace Core.LiveOps.InviteFriends;

/// <summary>The invitations have opened for this player.</summary>
public sealed class InviteFriendsUnlockedAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendsUnlockedAnalyticsEvent(int unlockLevel, int playerLevel)
    {
        Add("unlock_level", unlockLevel);
        Add("player_level", playerLevel);
    }

    public override string event_name => "invite_friends_unlocked";

    public override bool SendToThirdParty => false;
}
