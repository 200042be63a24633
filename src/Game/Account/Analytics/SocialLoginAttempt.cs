/*
 * Collects the facts of one tap while the login flows run, and sends them as a single result
 * event. SocialLoginAnalytics.BeginTap creates the attempt, the flows set its properties, and
 * Succeed, Fail or Cancel ends it through Finish. Finish takes the first result and ignores later
 * ones. The event reads the properties at that moment, so they have to be set before the attempt
 * is ended.
 */
namespace DorvoBrumo.Social;

/// <summary>The record of one tap on a provider's button. The flows fill it in, and its first result is reported.</summary>
public sealed class SocialLoginAttempt(string id, string provider, string action, string? viewId, string requestStatus)
{
    public const string SignIn = "sign_in", SignOut = "sign_out";
    public const string Requested = "requested", Busy = "busy", Offline = "offline";

    /// <summary>
    /// Runs from the creation of the attempt, so the reported duration covers the whole tap up to
    /// its result.
    /// </summary>
    readonly FlowWatch m_clock = FlowWatch.Start();

    public string Id => id;

    public string Provider => provider;

    public string Action => action;

    public string? ViewId => viewId;

    public string RequestStatus => requestStatus;

    /// <summary>The tap has started an operation. Only such taps have a result.</summary>
    public bool IsRequested => requestStatus == Requested;

    /// <summary>
    /// Set by the first result, also for a tap that wasn't requested and so sends nothing.
    /// </summary>
    public bool IsFinished { get; private set; }

    public long ElapsedMs => m_clock.ElapsedMs;

    /// <summary>The outcome in the server's answer to the sign-in.</summary>
    public string? Outcome { get; set; }

    /// <summary>
    /// Taken from the server's answer; null if that held none or an empty one.
    /// </summary>
    public string? OfferId { get; set; }

    public int SignInTries { get; set; }

    /// <summary>How long the provider's sheet was open.</summary>
    public long? SheetMs { get; set; }

    public long? ServerMs { get; set; }

    /// <summary>"classic" or "limited", for Facebook.</summary>
    public string? LoginMode { get; set; }

    public string? SwitchReason { get; private set; }

    public string? FromPlayerId { get; private set; }

    public string? ToPlayerId { get; private set; }

    /// <summary>"not_offered", "claimed" or "claim_failed".</summary>
    public string? MainPhone { get; set; }

    /// <summary>
    /// Set when an account switch is left for the next launch to finish.
    /// </summary>
    public bool RestartRequired { get; set; }

    /// <summary>
    /// Called once the new login is stored and before the save is restored, so that a failed
    /// restore is still reported with both accounts.
    /// </summary>
    public void NoteSwitch(string? reason, string? fromPlayerId, string? toPlayerId) =>
        (SwitchReason, FromPlayerId, ToPlayerId) = (reason, fromPlayerId, toPlayerId);

    public void Succeed() => Finish("success");

    public void Fail(string reason, string? detail, string? messageKey) => Finish("fail", reason, detail, messageKey: messageKey);

    public void Cancel(string stage) => Finish("cancelled", cancelStage: stage);

    public override string ToString() => $"{Id} ({Provider} {Action})";

    void Finish(
        string result, string? failReason = null, string? failDetail = null, string? cancelStage = null, string? messageKey = null)
    {
        if (IsFinished)
        {
            // The text joins the result and its reason, as in "fail/unexpected"; without a reason
            // it is the result alone.
            Log.Warning($"[SocialLogin] Attempt {this} already has a result; ignoring {result}{failReason?.Insert(0, "/")}.");
            return;
        }

        IsFinished = true;
        if (IsRequested)
            TalvenAnalytics.SendEvent(
                new SocialLoginResultAnalyticsEvent(this, result, failReason, failDetail, cancelStage, messageKey));
    }
}

/// <summary>A sign-in or sign-out has ended.</summary>
public sealed class SocialLoginResultAnalyticsEvent : AnalyticsEvent
{
    public SocialLoginResultAnalyticsEvent(
        SocialLoginAttempt attempt, string result, string? failReason, string? failDetail, string? cancelStage, string? messageKey)
    {
        AddParameter(new("login_attempt_id", attempt.Id));
        AddParameter(new("provider", attempt.Provider));
        AddParameter(new("action", attempt.Action));
        AddParameter(new("result", result));
        // Null if no answer came, unlike in the answered event, which writes "unknown".
        AddParameter(EventParameter.NullableString("outcome", attempt.Outcome));
        AddParameter(EventParameter.NullableString("fail_reason", failReason));
        AddParameter(EventParameter.NullableString("fail_detail", failDetail));
        AddParameter(EventParameter.NullableString("cancel_stage", cancelStage));
        AddParameter(EventParameter.NullableString("message_key", messageKey));
        AddParameter(EventParameter.NullableString("switch_reason", attempt.SwitchReason));
        AddParameter(EventParameter.NullableString("from_player_id", attempt.FromPlayerId));
        AddParameter(EventParameter.NullableString("to_player_id", attempt.ToPlayerId));
        AddParameter(EventParameter.NullableString("main_phone", attempt.MainPhone));
        AddParameter(new("restart_required", attempt.RestartRequired));
        AddParameter(EventParameter.NullableString("login_mode", attempt.LoginMode));
        // The clock is read here, so the duration ends when the event is built.
        AddParameter(new("duration_ms", attempt.ElapsedMs));
        AddParameter(EventParameter.NullableInt("sheet_ms", attempt.SheetMs));
        AddParameter(EventParameter.NullableInt("server_ms", attempt.ServerMs));
    }

    public override string event_name => "social_login_result";
}
