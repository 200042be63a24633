using AppsFlyerSupport;

namespace DorvoBrumo.Referrals.Analytics;

/// <summary>An invite link has opened the game.</summary>
public sealed class InviteLinkOpenedAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteLinkOpenedAnalyticsEvent(
        string url, string? host, string? oneLinkId, string? referralId, bool isColdStart, string? playerId)
    {
        Add("url", url);
        Add("host", host);
        Add("onelink_id", oneLinkId);
        Add("referral_id", referralId);
        Add("is_cold_start", isColdStart);
        Add("invitee_player_id", playerId);
        Add("invitee_talven_id", OwnTalvenId);
        Add("invitee_appsflyer_id", AppsFlyerManager.AppsflyerId);
    }

    public override string event_name => "invite_link_opened";

    public override bool SendToThirdParty => false;
}
