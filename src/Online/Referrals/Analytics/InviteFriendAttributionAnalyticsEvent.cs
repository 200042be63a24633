using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Referrals.Analytics;

/// <summary>The server's verdict on the invitation that this player followed.</summary>
public sealed class InviteFriendAttributionAnalyticsEvent : ReferralAnalyticsEvent
{
    public InviteFriendAttributionAnalyticsEvent(
        ReportReferralAttributionJob job, ReportReferralAttributionResponseDto response, string? playerId)
    {
        var attribution = response.Attribution;
        Add("inviter_player_id", attribution?.ReferrerPlayerId ?? job.ReferrerPlayerId);
        Add("invitee_player_id", attribution?.ReferredPlayerId ?? playerId);
        Add("source", attribution?.Source ?? job.Source);
        Add("referral_id", job.ReferralId);
        Add("attribution_id", attribution?.Id);
        Add("inviter_talven_id", job.InviterTalvenId);
        Add("invitee_talven_id", OwnTalvenId);
        Add("inviter_appsflyer_id", job.InviterAppsflyerId);
        Add("invitee_appsflyer_id", job.InviteeAppsflyerId);
        Add("invite_link", job.InviteLink);
        Add("channel", job.Channel);
        Add("status", response.Status);
        Add("accepted", response.Accepted);
        Add("is_deferred", job.IsDeferred);
        Add("level_at_attribution", attribution?.LevelAtAttribution ?? TalvenAnalytics.NULL_INT);
        Add("is_first_launch", job.IsFirstLaunch);
    }

    public override string event_name => "invite_friend_attribution";
}
