namespace Core.AssetPacks;

/// <summary>A download of content has ended.</summary>
public sealed class CdnDownloadAnalyticsEvent : AnalyticsEvent
{
    public CdnDownloadAnalyticsEvent(bool success, long durationMs, string cdnHost, bool fallbackActive)
    {
        AddParameter(new("success", success));
        AddParameter(new("duration_ms", durationMs));
        AddParameter(new("cdn_host", cdnHost));
        AddParameter(new("fallback_active", fallbackActive));
    }

    public override string event_name => "cdn_download";

    public override bool SendToThirdParty => false;
}
