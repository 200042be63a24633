using AppsFlyerSupport;
using DorvoBrumo.Referrals.Analytics;
using Foundation.WorkScheduling;
using static DorvoBrumo.Referrals.ReportReferralAttributionJob;

namespace DorvoBrumo.Referrals;

/// <summary>The invited player's side: a link that opened the game becomes a report to the server.</summary>
public sealed partial class ReferralService
{
    const int MaxSecondsForAttribution = 30;

    string? m_lastReportedOpenedLink;

    public static string? LastDeepLinkReferrerId => LastInvite?.ReferrerId;

    static AppsFlyerInviteReferral? LastInvite => AppsFlyerManager.Instance.LastInviteReferral;

    public static bool TryParseInviteLink(string? url, out string? host, out string? oneLinkId, out string? referralId)
    {
        host = oneLinkId = referralId = null;
        if (!Uri.TryCreate(url, UriKind.Absolute, out var uri)) return false;
        string[] path = uri.AbsolutePath.Trim('/').Split('/');
        (host, oneLinkId, referralId) = (uri.Host, path[0], path.ElementAtOrDefault(1));
        return host is AppsFlyerManager.InviteCustomDomain or AppsFlyerManager.InviteOneLinkDomain
            && oneLinkId == AppsFlyerManager.InviteOneLinkId;
    }

    public void ReportInviteLinkOpened(string url, bool coldStart)
    {
        if (url == m_lastReportedOpenedLink || !TryParseInviteLink(url, out string? host, out string? oneLinkId, out string? id))
            return;
        m_lastReportedOpenedLink = url;
        Log.Message($"[ReferralService] Invite link opened (cold_start={coldStart}): {url}");
        ReportWhenReadyAsync().Forget();

        async Promise ReportWhenReadyAsync()
        {
            while (!AnalyticsManager.IsFullyReady) await Promise.Wait(0.1f);
            TalvenAnalytics.SendEvent(new InviteLinkOpenedAnalyticsEvent(url, host, oneLinkId, id, coldStart, PlayerId));
        }
    }

    public async Promise EnqueueJobAsync(AppsFlyerInviteReferral? referral)
    {
        if (referral is not { HasReferrer: true }) return;
        while (string.IsNullOrWhiteSpace(PlayerId)) await Promise.Wait(1);
        if (referral is { IsDeferred: true, IsFirstLaunch: false } && IsAttributedToCurrentPlayer())
        {
            Log.Message("[ReferralService] Re-delivered install conversion data skipped: already attributed. "
                + $"attribution={Attribution!.Id}, referrer={Attribution.ReferrerPlayerId}, data_referrer={referral.ReferrerId}");
            return;
        }

        var job = From(referral);
        string key = GetKey(job.ReferrerPlayerId, job.Channel);
        if (PersistentJobService.Instance.JobExists(key))
        {
            Log.Message("[ReferralService] Referral attribution job already pending for "
                + $"channel={NormalizeChannel(job.Channel)}.");
            return;
        }

        PersistentJobService.Instance.AddJob(job, key);
        Log.Message(
            $"[ReferralService] Scheduled referral attribution job. referrer={job.ReferrerPlayerId}, source={job.Source}");
    }

    public void ResetAttributionStateForDebug()
    {
        var invite = LastInvite;
        if (invite != null) PersistentJobService.Instance.RemoveJob(GetKey(invite.ReferrerId, invite.Channel));
        ClearCache();
        Log.Message("[ReferralService] Referral attribution state reset; " + (invite != null
            ? $"re-reporting last deep link. referrer={invite.ReferrerId}, channel={NormalizeChannel(invite.Channel)}"
            : "no deep link seen this session, the next link open reports fresh."));
        OnInviteReferralReceived(invite);
    }

    async Promise SubscribeToAppsFlyerAsync()
    {
        for (int i = 0; i < MaxSecondsForAttribution && !AppsFlyerManager.HasInstance; i++) await Promise.Wait(1);
        if (!AppsFlyerManager.HasInstance)
        {
            Log.Warning("[ReferralService] AppsFlyerManager was not available. Referral callbacks will not be subscribed.");
            return;
        }

        AppsFlyerManager.Instance.InviteReferralReceived += OnInviteReferralReceived;
        OnInviteReferralReceived(LastInvite);
    }

    void OnInviteReferralReceived(AppsFlyerInviteReferral? referral) => EnqueueJobAsync(referral).Forget();
}
