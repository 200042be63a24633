using AppsFlyerSupport;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace DorvoBrumo.Referrals.Analytics;

/// <summary>This invited player has reached the level at which they count.</summary>
public sealed class InviteFriendProgressAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendProgressAnalyticsEvent(string condition, ReferralAttribution attribution)
    {
        Add("condition", condition);
        Add("inviter_player_id", attribution.ReferrerPlayerId);
        Add("invitee_player_id", attribution.ReferredPlayerId);
        Add("source", attribution.Source);
        Add("referral_id", null);
        Add("attribution_id", attribution.Id);
        Add("inviter_talven_id", null);
        Add("invitee_talven_id", OwnTalvenId);
        Add("inviter_appsflyer_id", null);
        Add("invitee_appsflyer_id", AppsFlyerManager.AppsflyerId);
        Add("invite_link", null);
        Add("channel", null);
        Add("level_at_attribution", attribution.LevelAtAttribution);
    }

    public override string event_name => "invite_friend_progress";
}
