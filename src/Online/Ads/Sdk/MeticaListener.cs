/*
 * Lets AdShows treat ads of the floor SDK like those of the mediation SDK. Each callback is queued
 * for the main thread, where the reported unit is mapped to one the game knows and the ad is
 * converted to an AdInfo. For loads, displays and revenue, the floor ad itself is also exposed
 * through the shared AdRoute while AdShows handles the call.
 */
namespace DorvoBrumo.Ads;

/// <summary>Translates the callbacks of the ad floor SDK into those of the mediation SDK.</summary>
sealed class MeticaListener(MainThreadQueue queue, AdShows shows, AdRoute route) : IAdListener<FloorAd>
{
    public void OnLoaded(AdKind kind, string? unit, FloorAd? ad, bool isExpiredReload) =>
        Post(kind, unit, ad, (mapped, info) => WithMeticaAd(ad, () => shows.OnAdLoaded(kind, mapped, info, false)));

    public void OnLoadFailed(AdKind kind, string? unit, AdError? error) =>
        Post(kind, unit, null, (mapped, _) => shows.OnAdLoadFailed(kind, mapped, Plain(error)));

    public void OnDisplayed(AdKind kind, string? unit, FloorAd? ad) =>
        Post(kind, unit, ad, (mapped, info) => WithMeticaAd(ad, () => shows.OnAdDisplayed(kind, mapped, info)));

    public void OnDisplayFailed(AdKind kind, string? unit, FloorAd? ad, AdError? error) =>
        Post(kind, unit, ad, (mapped, info) => shows.OnAdDisplayFailed(kind, mapped, info, Plain(error)));

    public void OnClicked(AdKind kind) => queue.Post(() => shows.OnAdClicked(kind));

    public void OnRewardEarned() => queue.Post(shows.OnRewardEarned);

    public void OnHidden(AdKind kind, string? unit, FloorAd? ad) =>
        Post(kind, unit, ad, (mapped, info) => shows.OnAdHidden(kind, mapped, info));

    public void OnRevenuePaid(AdKind kind, string? unit, FloorAd? ad) => queue.Post(() =>
    {
        // Without an ad there is no revenue to convert, so nothing is reported.
        if (ad == null) return;

        // This SDK may report the revenue of a rewarded ad as that of an interstitial.
        if (kind == AdKind.Interstitial && shows.IsRewardOpen) kind = AdKind.Rewarded;
        string format = AdInfo.FormatOf(kind);
        // A banner's unit isn't mapped: the ad info gets null for it, and AdShows gets the route's
        // banner unit instead.
        string? mapped = kind == AdKind.Banner ? null : MapUnit(kind, ad.AdUnit ?? unit);
        var info = FloorAd.ToAdInfo(ad, mapped, format, mapped != null ? format : null);
        WithMeticaAd(ad, () => shows.OnAdRevenuePaid(kind, mapped ?? route.BannerUnit, info));
    });

    static AdError? Plain(AdError? error) => error == null ? null : new(error.Code, error.Message);

    void Post(AdKind kind, string? unit, FloorAd? ad, Action<string, AdInfo> handle) => queue.Post(() =>
    {
        // The ad's own unit goes before the callback's. This runs inside the queued action, so the
        // route is read on the main thread, and its Engine must be set by then.
        string mapped = MapUnit(kind, AdText.NullIfEmpty(ad?.AdUnit) ?? unit);
        handle(mapped, FloorAd.ToAdInfo(ad, mapped, AdInfo.FormatOf(kind)));
    });

    /// <summary>The SDK loads units of its own in place of the one that it was asked for.</summary>
    string MapUnit(AdKind kind, string? reported) =>
        route.Engine!.Owns(kind, reported)
            ? reported!
            : (kind == AdKind.Rewarded ? route.RewardedUnits : route.InterstitialUnits)[0];

    /// <summary>
    /// The floor ad can be read from the route only during the send. The finally block clears it
    /// even if the handler throws, so a later callback can't pick up a stale ad.
    /// </summary>
    void WithMeticaAd(FloorAd? ad, Action send)
    {
        route.ReportedFloorAd = ad;
        try { send(); }
        finally { route.ReportedFloorAd = null; }
    }
}
