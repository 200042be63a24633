/*
 * Posts the mediation SDK's callbacks to the main-thread queue, where AdShows handles them with
 * the gaps filled in: a null ad becomes an empty AdInfo, and a missing unit is taken from the ad.
 */
namespace DorvoBrumo.Ads;

/// <summary>Brings the callbacks of the mediation SDK to the main thread.</summary>
sealed class MaxListener(MainThreadQueue queue, AdShows shows) : IAdListener<AdInfo>
{
    public void OnLoaded(AdKind kind, string? unit, AdInfo? ad, bool isExpiredReload) =>
        queue.Post(() => shows.OnAdLoaded(kind, UnitOf(unit, ad), ad ?? new(), isExpiredReload));

    public void OnLoadFailed(AdKind kind, string? unit, AdError? error) =>
        queue.Post(() => shows.OnAdLoadFailed(kind, AdText.NullIfEmpty(unit), error));

    public void OnDisplayed(AdKind kind, string? unit, AdInfo? ad) =>
        queue.Post(() => shows.OnAdDisplayed(kind, UnitOf(unit, ad), ad ?? new()));

    public void OnDisplayFailed(AdKind kind, string? unit, AdInfo? ad, AdError? error) =>
        queue.Post(() => shows.OnAdDisplayFailed(kind, UnitOf(unit, ad), ad ?? new(), error));

    public void OnClicked(AdKind kind) => queue.Post(() => shows.OnAdClicked(kind));

    public void OnRewardEarned() => queue.Post(shows.OnRewardEarned);

    public void OnHidden(AdKind kind, string? unit, AdInfo? ad) =>
        queue.Post(() => shows.OnAdHidden(kind, UnitOf(unit, ad), ad ?? new()));

    /// <summary>
    /// Unlike the other callbacks that carry an ad, this one passes a null ad on as null, so the
    /// handler can tell that there is no revenue data.
    /// </summary>
    public void OnRevenuePaid(AdKind kind, string? unit, AdInfo? ad) =>
        queue.Post(() => shows.OnAdRevenuePaid(kind, UnitOf(unit, ad), ad));

    /// <summary>
    /// An empty unit counts as missing. The result is still null when the ad is null or has no unit
    /// either.
    /// </summary>
    static string? UnitOf(string? unit, AdInfo? ad) => AdText.NullIfEmpty(unit) ?? ad?.AdUnit;
}
