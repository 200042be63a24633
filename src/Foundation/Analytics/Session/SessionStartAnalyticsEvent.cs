using System.Text.Json;

namespace Foundation;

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
