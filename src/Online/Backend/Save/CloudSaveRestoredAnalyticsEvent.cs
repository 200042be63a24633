namespace DorvoBrumo.Backend.Save;

/// <summary>The server's save has taken the place of the device's.</summary>
public sealed class CloudSaveRestoredAnalyticsEvent : AnalyticsEvent
{
    public CloudSaveRestoredAnalyticsEvent(long fromLevel, long toLevel, string reason)
    {
        AddParameter(new("from_level", fromLevel));
        AddParameter(new("to_level", toLevel));
        AddParameter(new("reason", reason));
    }

    public override string event_name => "cloud_save_restored";
}
