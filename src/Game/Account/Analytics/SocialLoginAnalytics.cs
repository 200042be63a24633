/*
 * Turns what happens in the list of providers into analytics events that are joined by ids. Static
 * fields hold the open view and the active tap: OnSaveProgressShown opens a view, BeginTap creates
 * an attempt that carries the view's id, and EndTap releases it and makes sure it has a result.
 * Answers and confirmations in between are sent for that attempt. A finished account switch is
 * sent at once; one that needs a restart is stored in the preferences for
 * TrySendPendingAccountSwitch. The event classes below only map values to parameter names.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>Reports the visits of the list of providers ("views"), the taps in it, and what came of them.</summary>
public static class SocialLoginAnalytics
{
    /// <summary>Holds "switch|reason|from player|to player|from level|to level|from analytics id".</summary>
    const string PendingSwitchKey = "social_login_pending_account_switch";

    /// <summary>
    /// Fixes the order in linked_json. A provider that isn't listed here doesn't appear there, even
    /// if it is linked.
    /// </summary>
    static readonly SocialCredentialType[] s_reportedOrder =
        [SocialCredentialType.Apple, SocialCredentialType.Google, SocialCredentialType.Facebook];

    /// <summary>
    /// The relaxed encoder keeps characters such as + and &amp;, and letters outside ASCII, instead
    /// of escaping them.
    /// </summary>
    static readonly JsonSerializerOptions s_json = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    /// <summary>
    /// Null while no view is open. The clock and the count below belong to this view and are set
    /// anew with it.
    /// </summary>
    static string? s_viewId;
    static FlowWatch s_viewClock;
    static int s_viewAttempts;
    /// <summary>
    /// The latest requested tap that EndTap hasn't released. While it is set, hiding the list
    /// doesn't close the view.
    /// </summary>
    static SocialLoginAttempt? s_activeTap;

    static BackendService Backend => BackendService.Instance;

    static IReadOnlyList<string> SignedIn => Backend.Session.SignedInProviders;

    /// <summary>
    /// The session's kind goes before the one in Auth. If both are null the account counts as own,
    /// since null differs from "loaded".
    /// </summary>
    static bool OwnAccount => (Backend.Session.AuthSessionKind ?? Backend.Auth?.SessionKind) != "loaded";

    public static void OnSaveProgressShown(IEnumerable<string> shownProviders)
    {
        // When the list comes back after a popup it is still the same view, with its id, clock and
        // count kept.
        if (s_viewId != null) return;
        (s_viewId, s_viewClock, s_viewAttempts) = (NewId(), FlowWatch.Start(), 0);
        var linked = s_reportedOrder.Where(IsLinked).Select(SocialLoginService.ProviderKey);
        TalvenAnalytics.SendEvent(new SocialLoginViewOpenAnalyticsEvent(
            s_viewId, ToJsonArray(shownProviders), ToJsonArray(SignedIn), ToJsonArray(linked), OwnAccount));
    }

    /// <summary>A view stays open while a confirmation popup replaces the list.</summary>
    public static void OnSaveProgressHidden()
    {
        if (s_activeTap == null) CloseView("other");
    }

    public static void CloseView(string closeMethod)
    {
        // Just the first close counts: after CloseView("restart"), a hidden list finds no open
        // view and sends nothing.
        if (s_viewId is not { } viewId) return;
        s_viewId = null;
        TalvenAnalytics.SendEvent(
            new SocialLoginViewCloseAnalyticsEvent(
                viewId, closeMethod, s_viewAttempts, s_viewClock.ElapsedMs, ToJsonArray(SignedIn)));
    }

    /// <summary>
    /// Each tap sends the started event, but only a requested one becomes the active tap and adds
    /// to the view's count. A busy tap must not replace the attempt that is still running.
    /// </summary>
    public static SocialLoginAttempt BeginTap(SocialCredentialType type, string action, string requestStatus)
    {
        var attempt = new SocialLoginAttempt(NewId(), SocialLoginService.ProviderKey(type), action, s_viewId, requestStatus);
        TalvenAnalytics.SendEvent(new SocialLoginStartedAnalyticsEvent(attempt, IsLinked(type), SignedIn.Count, OwnAccount));
        if (!attempt.IsRequested) return attempt;
        if (s_activeTap is { IsFinished: false })
            Log.Warning($"[SocialLogin] Attempt {attempt.Id} starts while {s_activeTap.Id} is still running.");
        s_activeTap = attempt;
        if (s_viewId != null) s_viewAttempts++;
        return attempt;
    }

    public static void EndTap(SocialLoginAttempt attempt)
    {
        // Gives a requested attempt a result even if its flow left without one. Other taps have no
        // result to miss.
        if (attempt is { IsRequested: true, IsFinished: false })
        {
            Log.Warning($"[SocialLogin] Attempt {attempt} ended without a result.");
            attempt.Fail("unexpected", "unfinished", null);
        }

        // A newer tap may have taken the place, and ending the older one must not release it.
        if (s_activeTap == attempt) s_activeTap = null;
    }

    public static void SendAnswered(SocialLoginAttempt attempt, SocialSignInResponseDto answer)
    {
        // Both are set before the event is built, because it reads them from the attempt. The
        // result event later reads the outcome there too.
        attempt.Outcome = OutcomeName(answer.Outcome);
        attempt.OfferId = string.IsNullOrEmpty(answer.OfferId) ? null : answer.OfferId;
        TalvenAnalytics.SendEvent(new SocialLoginAnsweredAnalyticsEvent(attempt, answer.Target));
    }

    public static void SendConfirm(
        SocialLoginAttempt attempt, string confirmType, bool accepted, long decisionMs, string? offerId,
        bool? endsSession = null) =>
        TalvenAnalytics.SendEvent(
            new SocialLoginConfirmAnalyticsEvent(attempt, confirmType, accepted, decisionMs, offerId, endsSession));

    /// <summary>
    /// Call it after the device has adopted the target's analytics id, since the current id is sent
    /// as the target's.
    /// </summary>
    public static void SendAccountSwitch(SocialLoginAttempt? attempt, AccountSwitchDto to, SwitchOrigin from) =>
        TalvenAnalytics.SendEvent(
            new AccountSwitchAnalyticsEvent(
                attempt, to.SwitchId, to.Reason, from, to.PlayerId, CurrentTalvenId(), to.Target?.Level));

    /// <summary>For a switch that only the next launch can finish: that launch reports it.</summary>
    public static void StorePendingAccountSwitch(AccountSwitchDto to, SwitchOrigin from)
    {
        // An unknown target level or analytics id leaves its field empty, as in
        // "s1|link|p1|p2|7||". The order must match the pattern in TrySendPendingAccountSwitch.
        Preferences.SetText(
            PendingSwitchKey,
            $"{to.SwitchId}|{to.Reason}|{from.PlayerId}|{to.PlayerId}|{from.Level}|{to.Target?.Level}|{from.TalvenId}");
        Preferences.Save();
    }

    public static void TrySendPendingAccountSwitch()
    {
        string record = Preferences.GetText(PendingSwitchKey);
        // While the save still waits for its reset the record is kept, so a later call can send
        // it.
        if (record.Length == 0 || PlayerSaveService.Instance.IsSwitchResetPending) return;
        // Deleted before it is parsed, so a record is sent at most once and a malformed one
        // doesn't come back.
        Preferences.Delete(PendingSwitchKey);
        Preferences.Save();
        // Six fields are required and the analytics id is optional: "s1|link|p1|p2|7|" passes with
        // an empty rest, while a record of five fields is dropped.
        if (record.Split('|') is not [var id, var reason, var fromPlayer, var toPlayer, var fromLevel, var toLevel, .. var rest])
            return;
        string playing = Backend.PlayerId;
        // The event pairs the stored target with the analytics id of the account that plays now,
        // so the two must be the same account.
        if (toPlayer != playing)
        {
            Log.Message($"[SocialLogin] Dropping the owed account_switch {id}: this phone plays {playing}, not {toPlayer}.");
            return;
        }

        // A level of "7" gives 7. Text that isn't a number gives 0 here, but null for the target's
        // level.
        var from = new SwitchOrigin(fromPlayer, rest is [{ Length: > 0 } talvenId, ..] ? talvenId : null, Number(fromLevel) ?? 0);
        TalvenAnalytics.SendEvent(
            new AccountSwitchAnalyticsEvent(null, id, reason, from, toPlayer, CurrentTalvenId(), Number(toLevel)));
        Log.Message($"[SocialLogin] Sent the account_switch {id} owed from the switch finished on this launch.");

        static int? Number(string text) => int.TryParse(text, out int number) ? number : null;
    }

    /// <summary>Null while analytics has none yet.</summary>
    public static string? CurrentTalvenId() => CommonAnalyticsValues.HasTalvenId ? CommonAnalyticsValues.TalvenId : null;

    /// <summary>
    /// Keeps the reported names independent of the enum's own. A value without a case becomes
    /// "unknown".
    /// </summary>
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

    /// <summary>
    /// Null items become empty strings, so "apple" and null give ["apple",""] and the count is
    /// kept.
    /// </summary>
    static string ToJsonArray(IEnumerable<string?> items) => JsonSerializer.Serialize(items.Select(item => item ?? ""), s_json);
}

/// <summary>The device has moved to another account.</summary>
public sealed class AccountSwitchAnalyticsEvent : AnalyticsEvent
{
    /// <summary>
    /// Without an attempt, as for a switch reported after a restart, the attempt id and the
    /// provider are null.
    /// </summary>
    public AccountSwitchAnalyticsEvent(
        SocialLoginAttempt? attempt, string? switchId, string? reason, SwitchOrigin from, string? toPlayerId, string? toTalvenId,
        int? toLevel)
    {
        AddParameter(EventParameter.NullableString("login_attempt_id", attempt?.Id));
        AddParameter(new("switch_id", switchId ?? ""));
        AddParameter(new("reason", reason ?? ""));
        AddParameter(EventParameter.NullableString("provider", attempt?.Provider));
        AddParameter(new("from_player_id", from.PlayerId));
        AddParameter(new("to_player_id", toPlayerId ?? ""));
        AddParameter(EventParameter.NullableString("from_talven_id", from.TalvenId));
        AddParameter(EventParameter.NullableString("to_talven_id", toTalvenId));
        AddParameter(new("from_level", from.Level));
        AddParameter(EventParameter.NullableInt("to_level", toLevel));
    }

    public override string event_name => "account_switch";
}

/// <summary>The server has answered a sign-in credential.</summary>
public sealed class SocialLoginAnsweredAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginAnsweredAnalyticsEvent(SocialLoginAttempt attempt, PlayerAccountSummary? target)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("outcome", attempt.Outcome ?? "unknown"));
        AddParameter(EventParameter.NullableString("offer_id", attempt.OfferId));
        AddParameter(new("sign_in_tries", attempt.SignInTries));
        AddParameter(EventParameter.NullableString("target_player_id", target?.Id));
        AddParameter(EventParameter.NullableInt("target_level", target?.Level));
        AddParameter(EventParameter.NullableInt("target_coins", target?.Coins));
    }

    public override string event_name => "social_login_answered";
}

/// <summary>The player has answered a question about the account.</summary>
public sealed class SocialLoginConfirmAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginConfirmAnalyticsEvent(
        SocialLoginAttempt attempt, string confirmType, bool accepted, long decisionMs, string? offerId, bool? endsSession)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("confirm_type", confirmType));
        AddParameter(new("decision", accepted ? "accept" : "decline"));
        AddParameter(new("decision_ms", decisionMs));
        AddParameter(EventParameter.NullableString("offer_id", offerId));
        AddParameter(EventParameter.NullableBool("ends_session", endsSession));
    }

    public override string event_name => "social_login_confirm";
}

/// <summary>A provider's button has been tapped, whether or not that starts anything.</summary>
public sealed class SocialLoginStartedAnalyticsEvent : AnalyticsEvent
{
    /// <summary>
    /// The account values describe the moment of the tap, before its operation can change them.
    /// </summary>
    public SocialLoginStartedAnalyticsEvent(SocialLoginAttempt attempt, bool isLinked, int signedInCount, bool ownAccount)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(EventParameter.NullableString("view_id", attempt.ViewId));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("action", attempt.Action));
        AddParameter(new("request_status", attempt.RequestStatus));
        AddParameter(new("is_linked", isLinked));
        AddParameter(new("signed_in_count", signedInCount));
        AddParameter(new("own_account", ownAccount));
    }

    public override string event_name => "social_login_started";
}

/// <summary>The list of providers has been left.</summary>
public sealed class SocialLoginViewCloseAnalyticsEvent : AnalyticsEvent
{
    /// <summary>
    /// Set against the same parameter of the open event, signed_in_json shows what changed during
    /// the visit.
    /// </summary>
    public SocialLoginViewCloseAnalyticsEvent(
        string viewId, string closeMethod, int attempts, long durationMs, string signedInJson)
    {
        AddParameter(new("view_id", viewId));
        AddParameter(new("close_method", closeMethod));
        AddParameter(new("attempts", attempts));
        AddParameter(new("duration_ms", durationMs));
        AddParameter(new("signed_in_json", signedInJson));
    }

    public override string event_name => "social_login_view_close";
}

/// <summary>The list of providers has been opened.</summary>
public sealed class SocialLoginViewOpenAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginViewOpenAnalyticsEvent(
        string viewId, string shownJson, string signedInJson, string linkedJson, bool ownAccount)
    {
        AddParameter(new("view_id", viewId));
        AddParameter(new("shown_json", shownJson));
        AddParameter(new("signed_in_json", signedInJson));
        AddParameter(new("linked_json", linkedJson));
        AddParameter(new("own_account", ownAccount));
    }

    public override string event_name => "social_login_view_open";
}
