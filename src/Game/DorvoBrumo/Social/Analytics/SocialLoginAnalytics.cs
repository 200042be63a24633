/*
 * Keeps the state of one visit to the provider list, and of the tap in progress, in static fields
 * and turns it into analytics events. OnSaveProgressShown opens a view, and CloseView ends it with
 * its duration and number of attempts. In between, BeginTap creates an attempt tied to the open
 * view, SendAnswered and SendConfirm report on it, and EndTap must follow so that the tap stops
 * being active. While a tap is active, hiding the list doesn't close the view.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using DorvoBrumo.Backend;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>Reports the visits of the list of providers ("views"), the taps in it, and what came of them.</summary>
public static partial class SocialLoginAnalytics
{
    /// <summary>
    /// The arrays are sent as strings inside events, and the relaxed encoder leaves non-ASCII
    /// letters and characters such as + unescaped.
    /// </summary>
    static readonly JsonSerializerOptions s_json = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    static string? s_viewId;
    static FlowWatch s_viewClock;
    static int s_viewAttempts;
    static SocialLoginAttempt? s_activeTap;

    /// <summary>
    /// The clock needs no reset: it is read only while a view is open, and opening one restarts it.
    /// </summary>
    static SocialLoginAnalytics() => FreshStart.Add(static () => (s_viewId, s_viewAttempts, s_activeTap) = (null, 0, null));

    static BackendService Backend => BackendService.Instance;

    static IReadOnlyList<string> SignedIn => Backend.SignedInProviders;

    /// <summary>
    /// An unknown session kind (null in both places) counts as the player's own account.
    /// </summary>
    static bool OwnAccount => (Backend.AuthSessionKind ?? Backend.Auth?.SessionKind) != "loaded";

    public static void OnSaveProgressShown(IEnumerable<string> shownProviders)
    {
        // The list coming back after a popup continues the same view, with its id, clock and
        // count.
        if (s_viewId != null) return;
        (s_viewId, s_viewClock, s_viewAttempts) = (NewId(), FlowWatch.Start(), 0);
        // Sorted by ordinal, so the same set of linked providers gives the same JSON.
        var linked = Enum.GetValues<SocialCredentialType>().Where(IsLinked).Select(SocialLoginService.ProviderKey);
        TalvenAnalytics.SendEvent(new SocialLoginViewOpenAnalyticsEvent(
            s_viewId, ToJsonArray(shownProviders), ToJsonArray(SignedIn),
            ToJsonArray(linked.Order(StringComparer.Ordinal)), OwnAccount));
    }

    /// <summary>A view stays open while a confirmation popup replaces the list.</summary>
    public static void OnSaveProgressHidden()
    {
        if (s_activeTap == null) CloseView("other");
    }

    public static void CloseView(string closeMethod)
    {
        // Clearing the id makes a second close do nothing, so the first close method is the one
        // reported.
        if (s_viewId is not { } viewId) return;
        s_viewId = null;
        TalvenAnalytics.SendEvent(
            new SocialLoginViewCloseAnalyticsEvent(
                viewId, closeMethod, s_viewAttempts, s_viewClock.ElapsedMs, ToJsonArray(SignedIn)));
    }

    public static SocialLoginAttempt BeginTap(SocialCredentialType type, string action, string requestStatus)
    {
        var attempt = new SocialLoginAttempt(NewId(), SocialLoginService.ProviderKey(type), action, s_viewId, requestStatus);
        TalvenAnalytics.SendEvent(new SocialLoginStartedAnalyticsEvent(attempt, IsLinked(type), SignedIn.Count, OwnAccount));
        // A tap that starts nothing is reported, but neither becomes active nor counts: three taps
        // with one unrequested give 2 attempts.
        if (!attempt.IsRequested) return attempt;
        if (s_activeTap is { IsFinished: false })
            Log.Warning($"[SocialLogin] Attempt {attempt.Id} starts while {s_activeTap.Id} is still running.");
        s_activeTap = attempt;
        if (s_viewId != null) s_viewAttempts++;
        return attempt;
    }

    public static void EndTap(SocialLoginAttempt attempt)
    {
        if (attempt is { IsRequested: true, IsFinished: false })
        {
            Log.Warning($"[SocialLogin] Attempt {attempt} ended without a result.");
            attempt.Fail("unexpected", "unfinished", null);
        }

        // The comparison keeps a late end of an older attempt from clearing a newer one.
        if (s_activeTap == attempt) s_activeTap = null;
    }

    public static void SendAnswered(SocialLoginAttempt attempt, SocialSignInResponseDto answer)
    {
        // Stored before the event is built, because the event reads both values from the attempt.
        attempt.Outcome = OutcomeName(answer.Outcome);
        attempt.OfferId = string.IsNullOrEmpty(answer.OfferId) ? null : answer.OfferId;
        TalvenAnalytics.SendEvent(new SocialLoginAnsweredAnalyticsEvent(attempt, answer.Target));
    }

    public static void SendConfirm(
        SocialLoginAttempt attempt, string confirmType, bool accepted, long decisionMs, string? offerId,
        bool? endsSession = null) =>
        TalvenAnalytics.SendEvent(
            new SocialLoginConfirmAnalyticsEvent(attempt, confirmType, accepted, decisionMs, offerId, endsSession));

    static string OutcomeName(SocialSignInOutcome outcome) => outcome switch
    {
        SocialSignInOutcome.SignedIn => "signed_in",
        SocialSignInOutcome.LinkOffer => "link_offer",
        SocialSignInOutcome.NewAccountOffer => "new_account_offer",
        SocialSignInOutcome.ConflictOffer => "conflict_offer",
        SocialSignInOutcome.LoadOffer => "load_offer",
        _ => "unknown",
    };

    static bool IsLinked(SocialCredentialType type) => SocialLoginService.Instance.IsLinkedTo(type);

    static string NewId() => Guid.NewGuid().ToString("N");

    static string ToJsonArray(IEnumerable<string?> items) => JsonSerializer.Serialize(items.Select(item => item ?? ""), s_json);
}
