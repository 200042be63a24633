/*
 * Decides which campaign segment the player belongs to, stores it and announces changes. Campaign
 * names come from AppsFlyerManager and are classified by the words in them. A server verdict takes
 * a detour: it is remembered here and handed to AppsFlyerManager, which stores it and announces
 * its campaign, and that leads back to SetCampaign, where the server's segment replaces the
 * classification. A debug override hides the resolved segment from readers but doesn't stop it
 * from being updated and stored.
 */
using AppsFlyerSupport;
using DorvoBrumo.Backend;
using Engine.Device;
using ZarederIdeve.Contracts.Entities.Players;

namespace DorvoBrumo.Ads;

/// <summary>Classifies the campaign that brought the player: by its name, until the server's attribution arrives.</summary>
public sealed class SegmentationService : Service<SegmentationService>
{
    public const string CampaignTypeKey = "ua_campaign_type", DebugOverrideKey = "admin_segment_override";
    public const string DefaultSegment = "default";

    string m_resolvedCampaignType = DefaultSegment, m_debugOverride = "", m_lastVerdictDelivery = "";
    /// <summary>
    /// Kept in memory only. After a restart the stored confirmation may already be true while this
    /// is still null, and then the campaign name is classified until the verdict is delivered
    /// again.
    /// </summary>
    string? m_backendSegment;
    PlayerAttribution? m_lastVerdict;

    /// <summary>With <see cref="UserCampaignType"/>; also when it is first determined.</summary>
    public event Action<string>? SegmentChanged;

    /// <summary>
    /// "iaa" for players who are expected to watch ads, "iap", "blended", "default", or whatever the server says.
    /// </summary>
    public string UserCampaignType => HasDebugOverride ? m_debugOverride : m_resolvedCampaignType;

    public bool HasDebugOverride => m_debugOverride.Length > 0;

    /// <summary>
    /// Also true when the result was "default"; it says that a campaign was processed in this or an
    /// earlier run, not that one was recognized.
    /// </summary>
    public bool IsDetermined { get; private set; }

    public static bool IsBackendConfirmed => AppsFlyerManager.BackendAttributionApplied;

    public static string Classify(string? raw)
    {
        // The order settles names with several words: "Promo_IAP_iaa" gives the "iaa" segment.
        // Null or a name without these words gives the default.
        return Has("iaa") ? CampaignSegments.Iaa
            : Has("iap") ? CampaignSegments.Iap
            : Has("blended") || Has("hybrid") ? CampaignSegments.Blended
            : DefaultSegment;

        bool Has(string word) => raw != null && raw.Contains(word, StringComparison.OrdinalIgnoreCase);
    }

    public override void OnCreate()
    {
        // The stored segment and the override must be loaded before the subscriptions below, since
        // SetCampaign compares against them to detect a change.
        m_resolvedCampaignType = Config.Get(CampaignTypeKey, DefaultSegment);
        m_debugOverride = Preferences.GetText(DebugOverrideKey);
        if (HasDebugOverride)
            LogInfo($"QA segment override restored from a previous session -> {m_debugOverride} "
                + $"(real value {m_resolvedCampaignType})");
        IsDetermined = Config.Exists(CampaignTypeKey);

        AppsFlyerManager.ConversionCampaignReceived += SetCampaign;
        // The campaign may have been announced before this service subscribed, so the last one is
        // replayed. An empty campaign is replayed too; only null means that there was none.
        if (AppsFlyerManager.LastRawCampaign is { } campaign) SetCampaign(campaign);
        BackendService.Instance.Attribution.AttributionReceived += OnBackendAttribution;
        OnBackendAttribution(BackendService.Instance.Attribution.LastAttribution);
    }

    public override void OnLateCreate()
    {
        if (HasDebugOverride) OverrideForAds();
    }

    public void SetCampaign(string? rawCampaign)
    {
        // Taken before the fields change, so that the old and new segments can be compared below.
        var (before, wasDetermined, confirmed) = (UserCampaignType, IsDetermined, IsBackendConfirmed);
        m_resolvedCampaignType = confirmed && m_backendSegment != null ? m_backendSegment : Classify(rawCampaign);
        IsDetermined = true;
        Config.Set(CampaignTypeKey, m_resolvedCampaignType);

        string now = UserCampaignType;
        LogInfo($"segment {(before == now ? "unchanged" : $"CHANGED {before} -> {now}")} from campaign '{rawCampaign}' "
            + $"(determined={IsDetermined} backendConfirmed={confirmed}"
            + (HasDebugOverride ? $", QA OVERRIDE '{m_debugOverride}' still in force)" : ")"));
        // The first result is news even if it equals the default. A confirmed verdict is sent to
        // analytics even without news, but listeners are told only of news.
        bool isNews = !wasDetermined || before != now;
        if (!isNews && !confirmed) return;
        TalvenAnalytics.SendEvent(
            new UaSegmentResolvedAnalyticsEvent(m_resolvedCampaignType, wasDetermined ? before : null, confirmed, rawCampaign)
                .ApplyVerdict(confirmed ? m_lastVerdict : null, m_lastVerdictDelivery));
        if (isNews) Listeners.Notify(SegmentChanged, now);
    }

    /// <summary>The verdict comes back to <see cref="SetCampaign"/> once it is stored.</summary>
    public void OnBackendAttribution(PlayerAttribution? verdict)
    {
        if (verdict == null) return;
        if (!AppsFlyerManager.HasInstance)
        {
            Log.Warning("[MMP] backend attribution arrived but AppsFlyerManager is gone — segment not applied this run.");
            return;
        }

        LogInfo($"forwarding backend verdict to AppsFlyerManager: status={verdict.Status} segment={verdict.Segment} "
            + $"campaign='{verdict.Campaign}'");
        // These three fields must be set before the call below: on the main thread it reaches
        // SetCampaign before it returns.
        m_backendSegment = string.IsNullOrWhiteSpace(verdict.Segment) ? null : verdict.Segment.Trim().ToLowerInvariant();
        m_lastVerdict = verdict;
        m_lastVerdictDelivery = BackendService.Instance.Attribution.LastAttributionSource;
        // Any status other than "non_organic", null included, counts as organic.
        AppsFlyerManager.Instance.ApplyBackendAttribution(
            organic: verdict.Status != "non_organic", verdict.MediaSource, verdict.Campaign, verdict.CampaignId, verdict.Adset,
            verdict.Ad, verdict.Channel, verdict.SiteId, verdict.ConversionType);
    }

    /// <param name="segment">Empty clears the override.</param>
    public void SetDebugSegmentOverride(string? segment)
    {
        string before = UserCampaignType;
        m_debugOverride = segment ?? "";
        if (HasDebugOverride) Preferences.SetText(DebugOverrideKey, m_debugOverride);
        else Preferences.Delete(DebugOverrideKey);
        Preferences.Save();
        OverrideForAds();
        LogInfo(HasDebugOverride
            ? $"QA segment override -> {UserCampaignType} (real value stays {m_resolvedCampaignType})"
            : $"QA segment override cleared -> back to {UserCampaignType}");
        // Compares effective segments: overriding a real "iap" with "iap" notifies nobody.
        if (UserCampaignType != before) Listeners.Notify(SegmentChanged, UserCampaignType);
    }

    static void LogInfo(string message) => Log.Message("[MMP] " + message);

    void OverrideForAds() => AppLovinMaxService.Instance.DebugCampaignOverride = m_debugOverride;
}
