/*
 * Collects invite referrals and creates the invite links a player shares. Referrals reach
 * TakeReferral from deep links here and from conversion and app-open data in the callbacks; it
 * keeps the latest usable one and raises InviteReferralReceived. For links,
 * GenerateInviteLinkAsync opens a single shared request, and CompleteInviteLinkGeneration closes
 * it on the SDK's answer, its failure or a timeout. The field m_pendingInviteLink ties these steps
 * together.
 */
using System.Text.Json.Nodes;

namespace AppsFlyerSupport;

/// <summary>Invitations that arrive, and the links that the player sends.</summary>
public sealed partial class AppsFlyerManager
{
    /// <summary>The first segment of an invite link's path.</summary>
    public const string InviteOneLinkId = "VVPe";
    public const string InviteCustomDomain = "invite.topplebeach.example", InviteOneLinkDomain = "links.topplebeach.example";
    public const string InviteCustomShortLinkParameter = "af_custom_shortlink";
    public const string InviteDeepLinkValue = "invite", InviteCampaign = "player_invite", InviteMediaSource = "af_app_invites";

    const float InviteLinkTimeoutSeconds = 15;

    /// <summary>
    /// Not null exactly while a request is open: GenerateInviteLinkAsync sets it and
    /// CompleteInviteLinkGeneration clears it.
    /// </summary>
    TaskCompletionSource<string>? m_pendingInviteLink;

    /// <summary>The same invitation may arrive more than once.</summary>
    public event Action<AppsFlyerInviteReferral>? InviteReferralReceived;

    /// <summary>
    /// Holds only a referral that had both a referrer and an invite signal. Subscribers that come
    /// late can read it here.
    /// </summary>
    public AppsFlyerInviteReferral? LastInviteReferral { get; private set; }

    /// <param name="path">Is used instead of the link's own.</param>
    public static string? ExtractShortLinkId(string? link, string? path = null)
    {
        // On Unix-like systems a bare path such as "/VVPe/abc" parses as an absolute file URI;
        // IsFile keeps it from being taken for a link.
        if (string.IsNullOrWhiteSpace(path) && Uri.TryCreate(link, UriKind.Absolute, out var uri) && !uri.IsFile)
            path = uri.AbsolutePath;
        if (string.IsNullOrWhiteSpace(path)) return null;
        string[] segments = path.Trim('/').Split('/');
        // "/VVPe/abc" gives "abc" and "/VVPe" alone gives null, since the link id is no short
        // link. Other paths give their last segment: "/abc" gives "abc", and "/" gives empty text.
        return segments[0].Equals(InviteOneLinkId, StringComparison.OrdinalIgnoreCase)
            ? segments.ElementAtOrDefault(1) : segments[^1];
    }

    /// <summary>Requests made while a link is being fetched share that link.</summary>
    public Promise<string> GenerateInviteLinkAsync(IReadOnlyDictionary<string, string> parameters)
    {
        // The argument and state errors are thrown by the call itself, not through the promise, as
        // the method isn't async.
        ArgumentNullException.ThrowIfNull(parameters);
        if (m_sdk == null) throw new InvalidOperationException("AppsFlyer SDK is not initialized.");
        // The parameters of a caller that joins an open request are not used.
        if (m_pendingInviteLink != null)
        {
            Log.Message("[AppsFlyerManager] AppsFlyer invite link generation is already in progress.");
            return m_pendingInviteLink.Task.ToPromise();
        }

        ConfigureInviteLinks();
        // Stored before the SDK is called, because an answer that arrives during the call on the
        // main thread is handled at once and needs to find the request. That answer also clears
        // the field, so the local variable is used for the return.
        var request = m_pendingInviteLink = new();
        GiveUpLaterAsync(request).Forget();
        Log.Message("[AppsFlyerManager] AppsFlyer generateUserInviteLink");
        m_sdk.GenerateUserInviteLink(parameters);
        return request.Task.ToPromise();
    }

    /// <summary>
    /// A blank link counts as a failure, so a waiting caller never receives an unusable text as its
    /// result.
    /// </summary>
    public void OnInviteLinkGenerated(string? link) => PostToMainThread(
        () => CompleteInviteLinkGeneration(
            link, string.IsNullOrWhiteSpace(link) ? "AppsFlyer returned an empty invite link." : null),
        "AppsFlyer invite link generated: " + link);

    public void OnInviteLinkGeneratedFailure(string error) => PostToMainThread(() => CompleteInviteLinkGeneration(null, error));

    public void OnOpenStoreLinkGenerated(string link) =>
        PostToMainThread(() => Log.Message("[AppsFlyerManager] AppsFlyer open store link generated: " + link));

    static string LogValue(string? value) => string.IsNullOrWhiteSpace(value) ? "null" : value;

    void ConfigureInviteLinks() => m_sdk?.ConfigureInviteLinks(InviteOneLinkId, InviteCustomDomain);

    /// <summary>Times the request out, so that an SDK that never answers doesn't block sharing until the next start.</summary>
    async Promise GiveUpLaterAsync(TaskCompletionSource<string> request)
    {
        await Promise.Wait(InviteLinkTimeoutSeconds);
        // Compares the request itself, so that an old timer can't fail a newer one. If the first
        // request is answered after 2 s and a second starts at 10 s, the first timer finds another
        // request at 15 s and does nothing.
        if (m_pendingInviteLink == request) CompleteInviteLinkGeneration(null, "No invite link arrived in time.");
    }

    /// <summary>
    /// Expects a link when error is null. Runs on the main thread.
    /// </summary>
    void CompleteInviteLinkGeneration(string? link, string? error)
    {
        if (error != null) Log.Error("[AppsFlyerManager] AppsFlyer invite link generation failed: " + error);
        var request = m_pendingInviteLink;
        // Cleared before the task completes, because code awaiting it may run right inside
        // SetResult or SetException and ask for a new link. An answer that finds no request, for
        // instance after the timeout, only logs a warning.
        m_pendingInviteLink = null;
        if (request == null) Log.Warning("[AppsFlyerManager] Received AppsFlyer invite link callback without a pending request.");
        else if (error != null) request.SetException(new InvalidOperationException(error));
        else request.SetResult(link!);
    }

    void OnDeepLink(DeepLinkResult result) => PostToMainThread(() =>
    {
        Log.Message("[AppsFlyerManager] AF deep link: " + result.RawText);
        // Stays null if the raw text is blank or can't be parsed; the referral is then extracted
        // from result.DeepLink alone.
        JsonObject? raw = null;
        if (!string.IsNullOrWhiteSpace(result.RawText))
            Try("Failed to parse raw AppsFlyer deep link callback for invite referrer.", () => raw = Parse(result.RawText));
        var referral = AppsFlyerInviteReferral.Extract("deep_link", result.IsDeferred, result.DeepLink, raw);
        TakeReferral(referral, logMissing: true);
        TalvenAnalytics.SendEvent(new AFDeepLinkAnalyticsEvent(result, referral));
    }, "AppsFlyer deep link.");

    void TakeReferral(AppsFlyerInviteReferral referral, bool logMissing)
    {
        LogInviteReferral(referral, logMissing);
        // A referrer without an invite signal, or the reverse, is logged but neither stored nor
        // announced.
        if (!referral.HasReferrer || !referral.HasInviteSignal) return;
        LastInviteReferral = referral;
        // A subscriber that throws is logged, so the caller's remaining steps, such as its
        // analytics event, still run.
        Try("Failed to dispatch AppsFlyer invite referral.", () => InviteReferralReceived?.Invoke(referral));
    }

    /// <summary>
    /// Picks one of three outcomes: a referrer is a message, invite data without one a warning, and
    /// neither is logged only on request. Conversion data passes false for logMissing, while deep
    /// links and app-open data pass true.
    /// </summary>
    void LogInviteReferral(AppsFlyerInviteReferral referral, bool logMissing)
    {
        string link = $"deep_link_value={LogValue(referral.DeepLinkValue)}, deferred={referral.IsDeferred}";
        string origin = $"media_source={LogValue(referral.MediaSource)}, campaign={LogValue(referral.Campaign)}, "
            + $"channel={LogValue(referral.Channel)}";
        if (referral.HasReferrer)
        {
            Log.Message($"[AppsFlyerManager] AF invite referrer found from {referral.Source}: referrer_id={referral.ReferrerId}, "
                + $"referral_id={LogValue(referral.AppsflyerShortLinkId)}, {link}, "
                + $"first_launch={referral.IsFirstLaunch}, {origin}, "
                + $"invite_link={LogValue(referral.AppsflyerLink)}, inviter_appsflyer_id={LogValue(referral.SenderAppsflyerId)}, "
                + $"inviter_talven_id={LogValue(referral.InviterTalvenId)}");
        }
        else if (referral.HasInviteSignal)
        {
            Log.Warning($"[AppsFlyerManager] AF invite data found without referrer from {referral.Source}: {link}, {origin}");
        }
        else if (logMissing)
        {
            Log.Message($"[AppsFlyerManager] AF invite referrer not found from {referral.Source}: {link}, {origin}");
        }
    }
}
