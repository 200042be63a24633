using System.Text.Json;
using Engine.Objects;

namespace Foundation;

/// <summary>The events that are sent automatically: a session's start, and opening the game after a long absence.</summary>
public static class TalvenAnalyticsDefaultEvents
{
    /// <summary>A new session begins within the running game.</summary>
    public static event Action? OnSessionReset;

    public static void Initialize(bool isFirstSession) =>
        TalvenAnalytics.SendEvent(new SessionStartAnalyticsEvent(previousSessionId: null, isFirstSession));

    /// <summary>Called after a long absence or an account switch.</summary>
    public static void OnAnalyticsSessionReset()
    {
        string previousId = CommonAnalyticsValues.SessionId;
        CommonAnalyticsValues.ResetSession();
        Listeners.Notify(
            OnSessionReset, static e => Log.Exception(new InvalidOperationException("OnSessionReset callback failed", e)));
        TalvenAnalytics.SendEvent(new SessionStartAnalyticsEvent(previousId, isFirstSession: false));
        TalvenAnalytics.SendEvent(new AppOpenAnalyticsEvent());
    }
}

public sealed class AppOpenAnalyticsEvent(bool firstOpen = false) : RichAnalyticsEvent
{
    public override string event_name => "talven_app_open";

    public override bool HighPriority => true;

    public override int AndroidDispatchChannel => 129;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        AddParameter(new("is_first_session", firstOpen));
        base.WriteParametersTo(writer);
    }
}

/// <param name="previousSessionId">Set when a session of the running game has ended.</param>
public sealed class SessionStartAnalyticsEvent(string? previousSessionId, bool isFirstSession) : RichAnalyticsEvent
{
    public override string event_name => "session_start";

    public override string ThirdPartyEventName => "session_start_talven";

    public override bool HighPriority => true;

    public override int AndroidDispatchChannel => 64;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        AddParameter(new("onboarding_event", 0));
        AddParameter(new("was_reset", !string.IsNullOrWhiteSpace(previousSessionId)));
        AddParameter(new("prev_session_id", previousSessionId));
        AddParameter(new("is_first_session", isFirstSession));
        AddCarrier();
        base.WriteParametersTo(writer);
        writer.WriteKeyValue("plb_0_count", TalvenAnalytics.NULL_INT);
        writer.WriteKeyValue("plb_1_count", TalvenAnalytics.NULL_INT);
        writer.WriteKeyValue("plb_2_count", TalvenAnalytics.NULL_INT);
    }

    void AddCarrier()
    {
        var carrier = MetaWrite ? default : TalvenPluginsAndroid.GetCarrier();
        AddParameter(new("android_carrier_name", carrier.Name));
        AddParameter(new("android_mcc_mnc", carrier.MccMnc));
        AddParameter(new("android_sim_carrier", carrier.SimOperator));
        AddParameter(new("android_network_country_iso", carrier.CountryIso));
        if (MetaWrite) AddParameter(new("ios_store_country_code", (string?)null));
    }
}
