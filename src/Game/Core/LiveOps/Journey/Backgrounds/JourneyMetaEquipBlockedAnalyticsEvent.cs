namespace Core.LiveOps.Journey;

/// <summary>The player chose a background whose artwork isn't downloaded.</summary>
public sealed class JourneyMetaEquipBlockedAnalyticsEvent : AnalyticsEvent
{
    public JourneyMetaEquipBlockedAnalyticsEvent(string? metaId) => AddParameter(new("meta_id", metaId ?? ""));

    public override string event_name => "journey_meta_equip_blocked";
}
