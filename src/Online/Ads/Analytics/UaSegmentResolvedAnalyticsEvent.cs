using System.Globalization;
using AppsFlyerSupport;
using ZarederIdeve.Contracts.Entities.Players;

namespace DorvoBrumo.Ads;

/// <summary>The player's segment was decided for the first time, has changed, or was confirmed by the server.</summary>
/// <param name="previousSegment">Null the first time.</param>
public sealed class UaSegmentResolvedAnalyticsEvent(
    string segment, string? previousSegment, bool backendConfirmed, string? campaign)
    : AttributionAnalyticsEvent
{
    static readonly string[] s_originNames =
        ["status", "network", "campaign_id", "adset", "creative", "channel", "site_id", "conversion_type"];

    string?[] m_origin = [.. s_originNames.Select(static name => Config.Get("af_conv_" + name, ""))];
    string m_delivery = "sdk_callback";
    PlayerAttribution? m_verdict;

    public override string event_name => "ua_segment_resolved";

    public UaSegmentResolvedAnalyticsEvent ApplyVerdict(PlayerAttribution? verdict, string deliveryPath)
    {
        if (verdict == null) return this;
        (m_verdict, m_delivery) = (verdict, deliveryPath);
        m_origin =
        [
            verdict.Status, verdict.MediaSource, verdict.CampaignId, verdict.Adset, verdict.Ad, verdict.Channel, verdict.SiteId,
            verdict.ConversionType,
        ];
        return this;
    }

    protected override void AddParameters()
    {
        Add("segment", segment);
        Add("previous_segment", previousSegment);
        Add("source", backendConfirmed ? "backend" : "client_sdk");
        AddParameter(new("first_resolution", previousSegment == null));
        AddParameter(new("backend_confirmed", backendConfirmed));
        Add("campaign", campaign);
        foreach (var (name, value) in s_originNames.Zip(m_origin)) Add(name, value);
        Add("delivery", m_delivery);
        Add("install_time", Iso(m_verdict?.InstallTime));
        Add("event_time", Iso(m_verdict?.EventTime));
        Add("resolved_at", Iso(m_verdict?.ResolvedAt));
    }

    static string? Iso(DateTime? time) => time?.ToUniversalTime().ToString("O", CultureInfo.InvariantCulture);

    void Add(string name, string? value) => AddText(name, string.IsNullOrEmpty(value) ? null : value);
}
