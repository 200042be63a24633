/*
 * Stores where the install came from in Config and announces its campaign. The data comes either
 * from the SDK's callbacks, as JSON text, or from the server through ApplyBackendAttribution,
 * which sets a flag that makes ApplyConversion leave the stored values alone. The entry points
 * hand their work to PostToMainThread, so config writes and events happen on the main thread.
 * Invite referrals found in the same data go to TakeReferral whether or not the flag is set.
 */
using System.Text.Json.Nodes;
using AdjustSupport;

namespace AppsFlyerSupport;

/// <summary>Install attribution: the SDK's conversion data, until the server's attribution replaces it.</summary>
public sealed partial class AppsFlyerManager
{
    public const string BackendAttributionAppliedKey = "af_backend_attribution_applied";

    /// <summary>
    /// Written by both sources, which therefore have to spell the status the same way.
    /// </summary>
    const string StatusKey = "af_conv_status";

    /// <summary>
    /// Pairs each config key with the field of the SDK's JSON that fills it. The status isn't
    /// listed because PersistConversionDataForAds normalizes it first.
    /// </summary>
    static readonly (string Setting, string Field)[] s_adsConversionKeyMap =
    [
        ("af_conv_network", "media_source"), ("af_conv_campaign", "campaign"), ("af_conv_campaign_id", "campaign_id"),
        ("af_conv_adset", "af_adset"), ("af_conv_creative", "af_ad"), ("af_conv_creative_id", "af_ad_id"),
        ("af_conv_channel", "af_channel"), ("af_conv_site_id", "af_siteid"), ("af_conv_match_type", "match_type"),
    ];

    /// <summary>Late subscribers read <see cref="LastRawCampaign"/>.</summary>
    public static event Action<string>? ConversionCampaignReceived;

    /// <summary>Null until conversion data or the server's attribution was applied in this run.</summary>
    public static string? LastRawCampaign { get; private set; }

    public static bool BackendAttributionApplied => Config.Get(BackendAttributionAppliedKey, false);

    /// <summary>Thread-safe. From then on the SDK's conversion data is ignored permanently.</summary>
    public void ApplyBackendAttribution(
        bool organic, string? mediaSource, string? campaign, string? campaignId, string? adset, string? ad, string? channel,
        string? siteId, string? conversionType)
    {
        // Off the main thread this returns before anything is stored. Try logs an exception
        // instead of letting it reach the main loop.
        PostToMainThread(() => Try("Failed to apply backend attribution", Apply), "AppsFlyer: applying backend attribution");

        void Apply()
        {
            string status = organic ? "organic" : "non_organic";
            (string, string?)[] values =
            [
                (StatusKey, status), ("af_conv_network", mediaSource), ("af_conv_campaign", campaign),
                ("af_conv_campaign_id", campaignId), ("af_conv_adset", adset), ("af_conv_creative", ad),
                ("af_conv_channel", channel), ("af_conv_site_id", siteId), ("af_conv_conversion_type", conversionType),
            ];
            // The flag goes first: if a later write or a subscriber throws, the SDK's data is
            // still locked out.
            Config.Set(BackendAttributionAppliedKey, true);
            // Null is stored as empty text, so a value left by the SDK under one of these nine
            // keys doesn't survive beside the server's.
            foreach (var (key, value) in values) Config.Set(key, value ?? "");
            AnnounceCampaign(campaign);
            Log.Message($"[AppsFlyerManager] [MMP] Backend attribution APPLIED (authoritative, latched): status={status} "
                + $"network='{mediaSource}' campaign='{campaign}' adset='{adset}' creative='{ad}' — SDK conversion callbacks are "
                + "ignored from now on.");
        }
    }

    public void OnConversionDataSuccess(string conversionData) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onConversionDataSuccess", conversionData);
        Log.Message("[AppsFlyerManager] AF conversion: " + conversionData);
        Try("Failed to parse conversion data", () => ApplyConversion(conversionData));
    });

    /// <summary>
    /// Stored attribution and LastRawCampaign stay as they are; the failure is only logged and
    /// reported.
    /// </summary>
    public void OnConversionDataFail(string error) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onConversionDataFail", error);
        TalvenAnalytics.SendEvent(new AFAttributionFailAnalyticsEvent(error));
    });

    public void OnAppOpenAttribution(string attributionData) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onAppOpenAttributionObsolete", attributionData);
        Log.Message("[AppsFlyerManager] AF attribution: " + attributionData);
        Try("Failed to parse AppsFlyer app open attribution for invite referrer.", () => TakeReferral(
            AppsFlyerInviteReferral.Extract("app_open_attribution", isDeferred: false, Parse(attributionData)),
            logMissing: true));
        // Sent even if the text couldn't be parsed, since Try has swallowed that exception. The
        // event carries the raw text.
        TalvenAnalytics.SendEvent(new AFAppOpenAttrAnalyticsEvent(attributionData));
    });

    public void OnAppOpenAttributionFailure(string error) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onAppOpenAttributionFailureObsolete", error);
        Log.Message("[AppsFlyerManager] AF attribution error: " + error);
        TalvenAnalytics.SendEvent(new AFAppOpenAttributionFailAnalyticsEvent(error));
    });

    /// <summary>
    /// Throws on malformed JSON and also on valid JSON that isn't an object, such as a list or
    /// null. Callers run it inside Try.
    /// </summary>
    static JsonObject Parse(string json) =>
        JsonNode.Parse(json) as JsonObject ?? throw new FormatException("Expected an object.");

    /// <summary>
    /// Null becomes empty text, which tells "applied, but without a campaign" from the null of
    /// "nothing applied yet". The property is set before the event, so a handler that reads it sees
    /// the new value.
    /// </summary>
    static void AnnounceCampaign(string? campaign)
    {
        LastRawCampaign = campaign ?? "";
        ConversionCampaignReceived?.Invoke(LastRawCampaign);
    }

    /// <summary>Fields that are missing from the data keep their stored values.</summary>
    static void PersistConversionDataForAds(JsonObject data)
    {
        // Brings the SDK's spelling to the one ApplyBackendAttribution uses: " Non-organic " is
        // trimmed, lowercased and becomes "non_organic". A blank status leaves the stored one.
        if (data["af_status"]?.ToString().Trim() is { Length: > 0 } status)
            Config.Set(StatusKey, status.ToLowerInvariant().Replace('-', '_').Replace(' ', '_'));
        foreach (var (setting, field) in s_adsConversionKeyMap)
        {
            if (data[field]?.ToString() is { Length: > 0 } value) Config.Set(setting, value);
        }
    }

    /// <summary>
    /// The referral and the analytics event come before the check of the flag, because they are
    /// wanted even when the server's attribution has already decided the segmentation.
    /// </summary>
    void ApplyConversion(string json)
    {
        var data = Parse(json);
        TakeReferral(AppsFlyerInviteReferral.Extract("conversion_data", isDeferred: true, data), logMissing: false);
        TalvenAnalytics.SendEvent(new AdjustAttributionAnalyticsEvent(json));

        string verdict = $"status='{data["af_status"]}' campaign='{data["campaign"]}'";
        if (BackendAttributionApplied)
        {
            Log.Message("[AppsFlyerManager] [MMP] SDK conversion IGNORED for segmentation (backend verdict is authoritative). "
                + $"Client would have said: {verdict}.");
            return;
        }

        // Has its own Try, so that a failed write doesn't keep the campaign from being announced.
        Try("Failed to persist conversion data for ads", () => PersistConversionDataForAds(data));
        Log.Message("[AppsFlyerManager] [MMP] SDK conversion applied (client-side, pre-backend): " + verdict);
        AnnounceCampaign(data["campaign"]?.ToString());
    }
}
