using AppsFlyerSupport;
using DorvoBrumo.Backend;

namespace DorvoBrumo.Referrals;

/// <summary>Makes the links by which this player invites friends.</summary>
public static class InviteLinks
{
    public const string InviteShareTitle = "Topple Beach", InviteShareDescription = "Play Topple Beach with me!";

    const int ReferralIdLength = 8;

    public static string GetReferrerPlayerId() => BackendService.Instance.PlayerId is { } id && !string.IsNullOrWhiteSpace(id)
        ? id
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
}
