/*
 * Fans one paid impression out to three destinations. Report first cleans the ad's values, then
 * fetches the engine's matching record, and then calls AppsFlyer, Firebase and the game's own
 * analytics in turn. Each call runs inside Try, which turns an exception into a trace, a log entry
 * and false, so the next one still runs.
 */
using System.Globalization;
using AppsFlyerSupport;

namespace DorvoBrumo.Ads;

/// <summary>
/// Reports each paid impression to attribution, to Firebase and to the game's analytics. A failure of one doesn't affect the
/// others.
/// </summary>
/// <param name="takeImpression">Returns the loading engine's record of a unit's ad.</param>
public sealed class MaxReporter(
    Func<string, MaxCpmImpression?> takeImpression, Action<AdAnalyticsEvent> send,
    Action<string, string>? trace = null, Func<ScriptIdentity>? decisionIdentity = null)
{
    public const string Currency = "USD";

    /// <param name="rewardedSubstituteReason">Set when an interstitial stood in for a rewarded ad.</param>
    public void Report(AdInfo? adInfo, string? placementFallback, string? adUnitFallback, string? rewardedSubstituteReason)
    {
        // Without ad info there is nothing to report, so no destination is called.
        if (adInfo == null)
        {
            trace?.Invoke("REVENUE_TRACK_FAILED", "reason=null_ad_info");
            return;
        }

        // Works on a copy, leaving the caller's record as it was. Negative revenue such as -1
        // becomes 0, and empty names take the fallback or "", so the code below can use them
        // without null checks.
        var ad = adInfo with
        {
            Revenue = Math.Max(0, adInfo.Revenue),
            AdUnit = AdText.NullIfEmpty(adInfo.AdUnit) ?? adUnitFallback ?? "",
            Placement = AdText.NullIfEmpty(adInfo.Placement) ?? placementFallback ?? "",
        };
        trace?.Invoke("REVENUE_TRACK_BEGIN", ad.ToString());
        MaxCpmImpression? impression = null;
        // Asked once, with the result shared by the trace and the event. If it throws, impression
        // stays null and the revenue is still reported.
        Try("REVENUE_JOURNEY_MATCH_FAILED", $"unit={ad.AdUnit}", () => impression = takeImpression(ad.AdUnit));
        bool toAppsFlyer = SendAppsFlyer(ad);
        bool toFirebase = SendFirebase(ad);
        if (impression != null) trace?.Invoke("EARNINGS", DescribeEarnings(ad, impression));
        trace?.Invoke("REVENUE_JOURNEY_MATCH", $"found={impression != null} journey={impression?.Journey ?? "<none>"}");
        // The result is ignored, which is why the closing trace says "attempted" for this
        // destination.
        Deliver("talven_backend", ad, () => send(BuildEvent(ad, impression, rewardedSubstituteReason)));
        trace?.Invoke("REVENUE_TRACK_COMPLETE",
            $"unit={ad.AdUnit} appsflyer={toAppsFlyer} firebase={toFirebase} talven_backend=attempted");
    }

    /// <summary>
    /// Puts the loaded price beside the earned one for comparison: earned 0.0125 gives
    /// impression_ecpm 12.5. The floor reads "none" unless one was requested.
    /// </summary>
    static string DescribeEarnings(AdInfo ad, MaxCpmImpression cpm) =>
        $"variant={cpm.Variant} source={cpm.ScriptSource} fingerprint={cpm.ScriptFingerprint} slot={cpm.Slot} "
        + $"floor={(cpm.FloorRequested ? AdText.SixDecimals(cpm.FloorEcpm) : "none")} loaded_ecpm={cpm.LoadedEcpm} "
        + $"earned_usd={ad.Revenue} impression_ecpm={ad.Revenue * 1000}";

    /// <summary>
    /// False means either that the SDK isn't there, in which case nothing is tried, or that the
    /// call threw.
    /// </summary>
    bool SendAppsFlyer(AdInfo ad) => AppsFlyerManager.Sdk is { } tracker && Deliver("appsflyer", ad, () =>
    {
        var details = new Dictionary<string, string> { ["ad_unit"] = ad.AdUnit, ["ad_type"] = ad.Format };
        if (ad.Placement.Length > 0) details["placement"] = ad.Placement;
        tracker.LogAdRevenue(ad.Network, "AppLovin MAX", Currency, ad.Revenue, details);
    });

    bool SendFirebase(AdInfo ad) => OutsideServices.Firebase is { } firebase && Deliver("firebase", ad, () =>
        firebase.Analytics.LogEvent("ad_impression",
        [
            new("ad_platform", "AppLovin"), new("ad_source", ad.Network), new("ad_unit_name", ad.AdUnit),
            new("ad_format", ad.Format),
            new("placement", ad.Placement), new("currency", Currency),
            new("value", ad.Revenue.ToString(CultureInfo.InvariantCulture)),
        ]));

    AdImpressionAnalyticsEvent BuildEvent(AdInfo ad, MaxCpmImpression? impression, string? substituteReason)
    {
        bool wasDecided = substituteReason == null && ad.Placement != AppLovinMaxService.DebugPlacement
            && ad.Format.StartsWith(AdInfo.InterstitialFormat, StringComparison.OrdinalIgnoreCase);
        var decision = wasDecided ? decisionIdentity?.Invoke() ?? default : default;
        var evt = new AdImpressionAnalyticsEvent(
            substituteReason != null ? AdInfo.RewardedFormat : ad.Format, ad, impression, decision);
        if (substituteReason != null) new SubstituteShow(substituteReason, 0, 0).Mark(evt, withEcpm: false);
        return evt;
    }

    bool Deliver(string destination, AdInfo ad, Action deliver) =>
        Try("REVENUE_DESTINATION_FAILED", $"destination={destination} unit={ad.AdUnit}", deliver);

    /// <summary>
    /// True means that the action returned without throwing, not that the data arrived; work it
    /// leaves running in the background isn't covered.
    /// </summary>
    bool Try(string failureStep, string subject, Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Exception exception)
        {
            trace?.Invoke(failureStep, $"{subject} error={exception.Message}");
            Log.Exception(exception);
            return false;
        }
    }
}
