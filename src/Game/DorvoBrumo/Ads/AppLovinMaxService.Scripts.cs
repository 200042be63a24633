/*
 * Builds the two JavaScript runtimes, describes the player to them, and asks the decision script
 * optional yes-or-no questions. Each runtime gets a remote envelope read from the settings and the
 * source of a baked asset, so the runtimes are built only once the settings have arrived or the
 * wait for them has ended. A separate warm-up runs the baked floor script on a background task,
 * and the ad start waits for it. BuildDecisionContext gathers the facts for the decision probes
 * and for the loading engine alike.
 */
using DorvoBrumo.Retention;
using Engine.Device;
using Foundation.JS;
using Jint;

namespace DorvoBrumo.Ads;

/// <summary>The two scripts, one for interstitials and one for floors, and what they are told about the player.</summary>
public sealed partial class AppLovinMaxService
{
    public const string DecisionScriptConfigKey = "interstitial_decision_js_v1";
    public const string AdmonEcpmScriptConfigKey = "admon_ecpm_js_v2";

    const int DecisionContractVersion = 1;
    const string DecisionFunction = "shouldShowInterstitial";

    /// <summary>
    /// Name is the field that scripts read under "ua"; Key is the setting that its value comes
    /// from.
    /// </summary>
    static readonly (string Name, string Key)[] s_attributionKeys =
    [
        ("network", "af_conv_network"), ("campaign", "af_conv_campaign"), ("campaignId", "af_conv_campaign_id"),
        ("adset", "af_conv_adset"), ("creative", "af_conv_creative"), ("creativeId", "af_conv_creative_id"),
        ("channel", "af_conv_channel"), ("siteId", "af_conv_site_id"), ("matchType", "af_conv_match_type"),
    ];

    [Authored] JSAsset? m_interstitialDecisionScript;
    [Authored] JSAsset? m_admonEcpmScript;

    LaunchScopedJsRuntime? m_decisionScriptRuntime;
    LaunchScopedJsRuntime? m_admonEcpmRuntime;
    Task? m_warmUp;

    /// <summary>Gives the player's purchases as {"count", "purchases"}.</summary>
    public static Func<object>? IapSnapshotProvider { get; set; }

    /// <summary>
    /// A warm-up that failed also counts as completed, so a broken script can't hold up the start.
    /// Before WarmUpScripts has run there is no task, and this is false.
    /// </summary>
    bool IsWarmedUp => m_warmUp is { IsCompleted: true };

    /// <summary>
    /// Both parts are null until the runtime is built.
    /// </summary>
    ScriptIdentity DecisionIdentity => new(m_decisionScriptRuntime?.Origin, m_decisionScriptRuntime?.Fingerprint);

    /// <summary>
    /// A failed read is logged and gives null, just like a setting that isn't there, so the start
    /// goes on with the baked source.
    /// </summary>
    static string? ReadRemoteScriptEnvelope(string key)
    {
        try { return Config.TryGet(key, out string? envelope) ? envelope : null; }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"[AppLovinMaxService] failed to snapshot remote script '{key}'; using baked source", exception));
            return null;
        }
    }

    static string? SourceOf(JSAsset? script) => script != null ? script.Source : null;

    /// <summary>
    /// Units that aren't configured are empty strings, and one unit may fill several places: "x",
    /// "", "x" becomes just "x".
    /// </summary>
    static string[] ConfiguredUnits(string[] units) => [.. units.Where(unit => unit.Length > 0).Distinct()];

    /// <summary>The warm-up uses the same argument types as the real calls, so that the conversions are compiled too.</summary>
    void WarmUpScripts()
    {
        string source = SourceOf(m_admonEcpmScript) ?? "";
        // Copied before the task starts, so that the background thread never reads the authored
        // list itself.
        string[] units = [.. m_defaultRewardedUnits];
        // With no baked script there is nothing to compile, and a finished task lets the waiting
        // start go on.
        m_warmUp = source.Length == 0 ? Task.CompletedTask : Task.Run(() => JS.WarmUp(source, script =>
        {
            object[] shows = [new AdImpressionRecord().ForScripts()];
            var context = new Dictionary<string, object>
            {
                ["adUnits"] = new Dictionary<string, object> { ["rewarded"] = units },
                ["rewarded"] = new Dictionary<string, object> { ["statsLifetime"] = shows },
            };
            MaxCpmEngine.ValidateScript(script);
            script.Invoke("rwdSlots", context).ToObject();
            script.Invoke("rwdDynFlr", context, 1, 0).ToObject();
        }));
    }

    void InitializeJsRuntimes()
    {
        // Both the start and InitializeAds call this, in either order; only the first call builds
        // the runtimes. The second runtime is set along with the first, so one check covers both.
        if (m_decisionScriptRuntime != null) return;
        m_decisionScriptRuntime = new LaunchScopedJsRuntime(
            "interstitial-decision", ReadRemoteScriptEnvelope(DecisionScriptConfigKey), SourceOf(m_interstitialDecisionScript),
            () => SourceOf(DebugDecisionVariant), "SCRIPT_CONTRACT", DecisionContractVersion, [DecisionFunction],
            logException: static exception =>
                Log.Exception(exception), remoteRefresh: static () => ReadRemoteScriptEnvelope(DecisionScriptConfigKey));
        m_admonEcpmRuntime = new LaunchScopedJsRuntime(
            "admon-ecpm", ReadRemoteScriptEnvelope(AdmonEcpmScriptConfigKey), SourceOf(m_admonEcpmScript),
            () => SourceOf(m_debugAdmonEcpmScriptAtLaunch), CpmPolicy.ContractVariable, CpmPolicy.ScriptContract,
            CpmPolicy.RequiredFunctions, CpmPolicy.VariantVariable,
            logException: static exception => Log.Exception(exception), validateAndIdentify: MaxCpmEngine.ValidateScript);
    }

    /// <summary>
    /// Calls an optional function of the decision script. Unlike the decision itself, it defaults to true on failure.
    /// </summary>
    bool ScriptBoolOrTrue(string function, string placement)
    {
        try
        {
            // No usable engine means that the feature stays on.
            if (m_decisionScriptRuntime?.GetEngine() is not { } script) return true;
            var context = BuildDecisionContext(new(0, 0, placement));
            // Only a result of exactly false turns the feature off. A missing function, null, 0 or
            // a text all count as true.
            return JS.Run(() => script.GetValue(function).IsUndefined() || script.Invoke(function, context).Read() is not false);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[AppLovinMaxService] " + function + " JS probe failed — defaulting to "
                + "enabled", exception));
            // A script that ran out of time is retired, so that later probes don't wait for it
            // again. The runtime can't be null here, because nothing above throws without one.
            if (exception is TimeoutException) m_decisionScriptRuntime!.RetireActive("probe_timeout");
            return true;
        }
    }

    /// <summary>
    /// A compact state for reports: "not_built" means that InitializeJsRuntimes hasn't run,
    /// "broken" that a runtime exists. A flag is "na" when there is no remote config to ask.
    /// </summary>
    string DescribeJsUnavailable()
    {
        return $"unavail:{(m_decisionScriptRuntime != null ? "broken" : "not_built")} bmReady={Flag(RemoteConfig?.IsReady)} "
            + $"bmFetched={Flag(RemoteConfig?.HasFetched)} adsInit={AdsInitialized} maxInit={AdsSdkInitialized}";

        static string Flag(bool? value) => value switch { true => "1", false => "0", null => "na" };
    }

    /// <summary>
    /// The keys are a contract with scripts that can also come from the server, so renaming or
    /// removing one breaks scripts already in use. A placement that is no level end, such as
    /// "rewarded_ui", leaves both "won" and "failed" false.
    /// </summary>
    Dictionary<string, object> BuildDecisionContext(Occasion occasion)
    {
        // Read once, so that all durations in one context refer to the same moment.
        double nowMs = NowMs;
        // Zero if the clock now stands before the first launch. The install fields are whole
        // totals, not parts to be added up: 36 hours give 1 day, 36 hours and 2160 minutes.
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
            ["installBuild"] = Config.Get("AbInstallBuild", 0),
            ["sessionCountLifetime"] = retention.SessionCount,
            ["sessionDurationSec"] = (int)((nowMs - m_sessionStartMs) / 1000),
            ["sessions"] = retention.GetSessionHistory().ToArray(),
            ["adsRemoved"] = AdsRemoved,
            ["platform"] = PlatformName,
            ["engine"] = new Dictionary<string, object> { ["parkSkip"] = true, ["strictEscalation"] = true },
            ["adUnits"] = new Dictionary<string, object>
            {
                ["interstitial"] = ConfiguredUnits(m_interstitialUnits),
                ["rewarded"] = ConfiguredUnits(m_rewardedUnits),
            },
            ["countryCode"] = Config.Get(CountryKey, ""),
            ["buildNumber"] = BuildParameters.Instance.BuildNumberInt,
            ["interstitial"] = DescribeFormat(AdKind.Interstitial, InterstitialReady, m_interStats.DisplayedThisSession),
            ["rewarded"] = new Dictionary<string, object>(
                DescribeFormat(AdKind.Rewarded, RewardedReady, m_rewardedCompletedThisSession))
            {
                ["lastShownMs"] = m_rewardedStats.LastEndedMs,
                ["completedCountLifetime"] = Preferences.GetInt(RewardedWatchCountKey),
            },
            ["iap"] = IapSnapshotProvider?.Invoke()
                ?? new Dictionary<string, object> { ["count"] = 0, ["purchases"] = Array.Empty<object>() },
            ["ua"] = DescribeAttribution(),
        };
    }

    /// <summary>
    /// The part that both formats share; the caller adds two more fields for rewarded ads. The best
    /// eCPM is 0 while there is no loading engine.
    /// </summary>
    Dictionary<string, object> DescribeFormat(AdKind kind, bool isReady, int count) => new()
    {
        ["ready"] = isReady,
        ["count"] = count,
        ["timestampsMs"] = StatsOf(kind).EndedArray,
        ["stats"] = StatsOf(kind).SessionArray,
        ["statsLifetime"] = StatsOf(kind).LifetimeArray,
        ["countLifetime"] = StatsOf(kind).LifetimeCount,
        ["bestReadyEcpm"] = m_cpm?.BestEcpm(kind) ?? 0,
    };

    /// <summary>
    /// Scripts find every field even before attribution is known: the status is then "unknown" and
    /// the others are empty.
    /// </summary>
    Dictionary<string, object> DescribeAttribution()
    {
        var attribution = new Dictionary<string, object> { ["status"] = Config.Get("af_conv_status", "unknown") };
        foreach (var (name, key) in s_attributionKeys) attribution[name] = Config.Get(key, "");
        // Must follow the loop, which would otherwise overwrite the override with the stored
        // campaign.
        if (DebugCampaignOverride.Length > 0) attribution["campaign"] = DebugCampaignOverride;
        return attribution;
    }

    /// <summary>The situation that a script decides on.</summary>
    readonly record struct Occasion(int Level, LevelDifficulty Difficulty, string Placement);
}
