using AppsFlyerSupport;
using DorvoBrumo.Referrals.Analytics;

namespace DorvoBrumo.Referrals;

/// <summary>The inviter's side: making a link and handing it to the system.</summary>
public sealed partial class ReferralService
{
    public const string InviteShareTitle = "Topple Beach", InviteShareDescription = "Play Topple Beach with me!";
    public const string DefaultSource = "appsflyer";

    const int ReferralIdLength = 8;
    const float ShareCooldownSeconds = 1;

    bool m_isShareInProgress;

    /// <summary>The invitation has been handed to the system.</summary>
    public event Action? InviteShared;

    public static string GetReferrerPlayerId() => !string.IsNullOrWhiteSpace(PlayerId)
        ? PlayerId
        : throw new InvalidOperationException("Cannot generate an invite link before the backend player id is available.");

    public static Dictionary<string, string> BuildInviteLinkParameters(string channel)
    {
        string playerId = GetReferrerPlayerId(), talvenId = CommonAnalyticsValues.TalvenId;
        var parameters = new Dictionary<string, string>
        {
            ["channel"] = channel,
            ["campaign"] = AppsFlyerManager.InviteCampaign,
            ["customerID"] = playerId,
            ["brandDomain"] = AppsFlyerManager.InviteCustomDomain,
            ["deep_link_value"] = AppsFlyerManager.InviteDeepLinkValue,
            ["deep_link_sub1"] = playerId,
            ["af_sub1"] = playerId,
            ["referrer_id"] = playerId,
            ["inviter_talven_id"] = talvenId,
            ["deep_link_sub4"] = talvenId,
            ["af_sub4"] = talvenId,
            [AppsFlyerManager.InviteCustomShortLinkParameter] = RandomString.GenerateAlphaNumeric(ReferralIdLength),
            ["af_og_title"] = InviteShareTitle,
            ["af_og_description"] = InviteShareDescription,
        };
        if (!string.IsNullOrWhiteSpace(AppsFlyerManager.AppsflyerId)) parameters["deep_link_sub2"] = AppsFlyerManager.AppsflyerId;
        return parameters;
    }

    public static async Promise<string> GenerateInviteLinkAsync(string? channel) =>
        (await GenerateInviteLinkDataAsync(channel)).InviteLink;

    public static async Promise<InviteLinkData> GenerateInviteLinkDataAsync(string? channel)
    {
        if (string.IsNullOrWhiteSpace(channel)) channel = "native_share";
        string link = await AppsFlyerManager.Instance.GenerateInviteLinkAsync(BuildInviteLinkParameters(channel));
        string? referralId = AppsFlyerManager.ExtractShortLinkId(link);
        if (string.IsNullOrWhiteSpace(referralId))
            throw new InvalidOperationException("AppsFlyer invite link did not contain a short link id: " + link);
        return new(link, GetReferrerPlayerId(), CommonAnalyticsValues.TalvenId, channel, referralId, AppsFlyerManager.AppsflyerId);
    }

    /// <param name="buildMessage">Makes the text around the link.</param>
    public async Promise ShareInviteLinkAsync(
        string? channel, Func<string, string> buildMessage, string? previewTitle, int totalInvites, int claimedSteps)
    {
        ArgumentNullException.ThrowIfNull(buildMessage);
        if (m_isShareInProgress)
        {
            Log.Warning("[ReferralService] Invite sharing is already in progress. channel=" + channel);
            return;
        }

        m_isShareInProgress = true;
        try
        {
            var data = await GenerateInviteLinkDataAsync(channel);
            string message = buildMessage(data.InviteLink);
            Log.Message($"[ReferralService] Sharing invite link. channel={data.Channel}, link={data.InviteLink}, "
                + $"referral_id={data.ReferralId}");
            TalvenPluginsCommon.ShareText(message, string.IsNullOrWhiteSpace(previewTitle) ? InviteShareDescription : previewTitle);
            TalvenAnalytics.SendEvent(new InviteFriendShareAnalyticsEvent(data, totalInvites, claimedSteps));
            InviteShared?.Invoke();
            await Promise.Wait(ShareCooldownSeconds);
        }
        finally { m_isShareInProgress = false; }
    }
}
