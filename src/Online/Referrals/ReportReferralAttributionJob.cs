using AppsFlyerSupport;
using DorvoBrumo.Backend;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Referrals;

/// <summary>Tells the server who has invited this player. Any answer is final; only an unanswered request is retried.</summary>
public sealed class ReportReferralAttributionJob : IPersistentJob
{
    const string LogTag = "[ReportReferralAttributionJob]";

    public string? ReferrerPlayerId { get; set; }

    public string Source { get; set; } = "";

    public string? ReferralId { get; set; }

    public string? DeepLinkValue { get; set; }

    public string? Campaign { get; set; }

    public string? MediaSource { get; set; }

    public string? Channel { get; set; }

    public string? InviteeAppsflyerId { get; set; }

    public string? InviterAppsflyerId { get; set; }

    public string? InviterTalvenId { get; set; }

    public string? InviteLink { get; set; }

    public bool IsDeferred { get; set; }

    public bool IsFirstLaunch { get; set; } = true;

    public static ReportReferralAttributionJob From(AppsFlyerInviteReferral referral) => new()
    {
        ReferrerPlayerId = referral.ReferrerId,
        Source = string.IsNullOrWhiteSpace(referral.Source) ? ReferralService.DefaultSource : referral.Source,
        ReferralId = referral.AppsflyerShortLinkId,
        DeepLinkValue = referral.DeepLinkValue,
        Campaign = referral.Campaign,
        MediaSource = referral.MediaSource,
        Channel = referral.Channel,
        InviteeAppsflyerId = AppsFlyerManager.AppsflyerId,
        InviterAppsflyerId = referral.SenderAppsflyerId,
        InviterTalvenId = referral.InviterTalvenId,
        InviteLink = referral.AppsflyerLink,
        IsDeferred = referral.IsDeferred,
        IsFirstLaunch = referral.IsFirstLaunch,
    };

    public static string GetKey(string? referrerPlayerId, string? channel) =>
        $"{nameof(ReportReferralAttributionJob)}:{NormalizeChannel(channel)}:{referrerPlayerId}";

    public static string NormalizeChannel(string? channel) =>
        string.IsNullOrWhiteSpace(channel) ? "unknown" : channel.Trim().ToLowerInvariant();

    public void OnDeserialize() { }

    /// <summary>The server counts the levels from the one that it knows at the report.</summary>
    public bool CanRun() =>
        BackendService.Instance.Progress.IsProgressSynced
        && !string.IsNullOrWhiteSpace(BackendService.Instance.PlayerId);

    public async Promise RunAsync()
    {
        if (string.IsNullOrWhiteSpace(ReferrerPlayerId))
            throw new AbortJobException("Referral attribution job has no referrer player id.");
        var answer = await BackendService.Instance.ReportReferralAttributionAsync(ToRequest(ReferrerPlayerId)).ToPromise()
            ?? throw new InvalidOperationException("Referral attribution report returned no response; will retry.");
        Log.Message($"{LogTag} Backend answered status={answer.Status}, accepted={answer.Accepted}, "
            + $"referrer={ReferrerPlayerId}, channel={NormalizeChannel(Channel)}");

        ReferralService.Instance.SendAttributionAnalytics(this, answer);
        if (answer.Attribution != null) ReferralService.Instance.OnAttributionReported(answer.Attribution, answer.Referrer);

        if (!answer.Accepted) throw new AbortJobException($"Referral attribution rejected with status {answer.Status}.");
        Log.Message($"{LogTag} Referral attribution accepted. Referrer={ReferrerPlayerId}, status={answer.Status}");
    }

    ReportReferralAttributionDto ToRequest(string referrerPlayerId) => new(referrerPlayerId, Source)
    {
        ReferralId = ReferralId,
        DeepLinkValue = DeepLinkValue,
        Campaign = Campaign,
        MediaSource = MediaSource,
        Channel = Channel,
        InviteeAppsflyerId = InviteeAppsflyerId,
        IsDeferred = IsDeferred,
        InviterAppsflyerId = InviterAppsflyerId,
        InviteLink = InviteLink,
        InviterTalvenId = InviterTalvenId,
    };
}
