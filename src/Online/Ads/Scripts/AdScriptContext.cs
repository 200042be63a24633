using DorvoBrumo.Retention;
using Engine.Device;
using static DorvoBrumo.Ads.AppLovinMaxService;

namespace DorvoBrumo.Ads;

/// <summary>What the scripts are told about the player, the device and the ads so far.</summary>
sealed class AdScriptContext
{
    static readonly (string Name, string Key)[] s_attributionKeys =
    [
        ("network", "af_conv_network"), ("campaign", "af_conv_campaign"), ("campaignId", "af_conv_campaign_id"),
        ("adset", "af_conv_adset"), ("creative", "af_conv_creative"), ("creativeId", "af_conv_creative_id"),
        ("channel", "af_conv_channel"), ("siteId", "af_conv_site_id"), ("matchType", "af_conv_match_type"),
    ];

    readonly AppLovinMaxService m_ads;
    readonly AdShows m_shows;
    readonly double m_sessionStartMs = NowMs;
    readonly double m_firstLaunchMs = Config.Get(RetentionAnalyticsService.FirstLaunchMsKey, 0.0);

    public AdScriptContext(AppLovinMaxService ads, AdShows shows)
    {
        (m_ads, m_shows) = (ads, shows);
        if (m_firstLaunchMs <= 0) Config.Set(RetentionAnalyticsService.FirstLaunchMsKey, m_firstLaunchMs = m_sessionStartMs);
    }

    public Dictionary<string, object> Build(AdOccasion occasion)
    {
        double nowMs = NowMs;
        var installed = TimeSpan.FromMilliseconds(Math.Max(0, nowMs - m_firstLaunchMs));
        var retention = RetentionAnalyticsService.Instance;
        return new()
        {
            ["level"] = occasion.Level,
            ["difficulty"] = (int)occasion.Difficulty,
            ["won"] = occasion.Placement == LevelCompleted,
            ["failed"] = occasion.Placement is LevelFailed or LevelQuit,
            ["placement"] = occasion.Placement,
            ["nowMs"] = nowMs,
            ["sessionStartMs"] = m_sessionStartMs,
            ["firstLaunchMs"] = m_firstLaunchMs,
            ["installTimestampMsUtc"] = m_firstLaunchMs,
            ["installDurationMs"] = installed.TotalMilliseconds,
            ["installDays"] = (int)installed.TotalDays,
            ["installHours"] = (int)installed.TotalHours,
            ["installMinutes"] = (int)installed.TotalMinutes,
            ["installBuild"] = retention.InstallBuild,
            ["sessionCountLifetime"] = retention.SessionCount,
            ["sessionDurationSec"] = (int)((nowMs - m_sessionStartMs) / 1000),
            ["sessions"] = retention.GetSessionHistory().ToArray(),
            ["adsRemoved"] = m_ads.AdsRemoved,
            ["platform"] = AdRoute.PlatformName,
            ["engine"] = new Dictionary<string, object> { ["parkSkip"] = true, ["strictEscalation"] = true },
            ["adUnits"] = new Dictionary<string, object>
            {
                ["interstitial"] = ConfiguredUnits(m_ads.Route.InterstitialUnits),
                ["rewarded"] = ConfiguredUnits(m_ads.Route.RewardedUnits),
            },
            ["countryCode"] = Config.Get(AdRoute.CountryKey, ""),
            ["buildNumber"] = BuildParameters.Instance.BuildNumberInt,
            ["interstitial"] = DescribeFormat(
                AdKind.Interstitial, m_ads.InterstitialReady, m_shows.StatsOf(AdKind.Interstitial).DisplayedThisSession),
            ["rewarded"] = new Dictionary<string, object>(
                DescribeFormat(AdKind.Rewarded, m_ads.RewardedReady, m_shows.RewardedCompletedThisSession))
            {
                ["lastShownMs"] = m_shows.StatsOf(AdKind.Rewarded).LastEndedMs,
                ["completedCountLifetime"] = Preferences.GetInt(AdShows.RewardedWatchCountKey),
            },
            ["iap"] = IapSnapshotProvider?.Invoke()
                ?? new Dictionary<string, object> { ["count"] = 0, ["purchases"] = Array.Empty<object>() },
            ["ua"] = DescribeAttribution(),
        };
    }

    Dictionary<string, object> DescribeFormat(AdKind kind, bool isReady, int count) => new()
    {
        ["ready"] = isReady,
        ["count"] = count,
        ["timestampsMs"] = m_shows.StatsOf(kind).EndedArray,
        ["stats"] = m_shows.StatsOf(kind).SessionArray,
        ["statsLifetime"] = m_shows.StatsOf(kind).LifetimeArray,
        ["countLifetime"] = m_shows.StatsOf(kind).LifetimeCount,
        ["bestReadyEcpm"] = m_ads.Engine?.BestEcpm(kind) ?? 0,
    };

    Dictionary<string, object> DescribeAttribution()
    {
        var attribution = new Dictionary<string, object> { ["status"] = Config.Get("af_conv_status", "unknown") };
        foreach (var (name, key) in s_attributionKeys) attribution[name] = Config.Get(key, "");
        if (m_ads.DebugCampaignOverride.Length > 0) attribution["campaign"] = m_ads.DebugCampaignOverride;
        return attribution;
    }

    static string[] ConfiguredUnits(string[] units) => [.. units.Where(unit => unit.Length > 0).Distinct()];
}
