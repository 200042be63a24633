namespace DorvoBrumo.Ads;

/// <summary>What the ad floor SDK knows of an ad; any of it may be missing.</summary>
public sealed record FloorAd
{
    public string? AdUnit { get; init; }
    public string? Format { get; init; }
    public string? Network { get; init; }
    public string? NetworkPlacement { get; init; }
    public string? CreativeId { get; init; }
    public string? PlacementTag { get; init; }
    public double? Revenue { get; init; }
    public string? RevenuePrecision { get; init; }
    public long? LatencyMs { get; init; }
    public double? BidFloor { get; init; }

    /// <summary>Converts to <see cref="AdInfo"/>, so that the game handles both SDKs' ads alike.</summary>
    public static AdInfo ToAdInfo(FloorAd? ad, string? engineUnit, string formatFallback, string? forceFormat = null) => new()
    {
        AdUnit = engineUnit ?? ad?.AdUnit ?? "",
        Format = !string.IsNullOrEmpty(forceFormat) ? forceFormat : ad?.Format?.ToUpperInvariant() switch
        {
            null => formatFallback,
            "INTERSTITIAL" => AdInfo.InterstitialFormat,
            "REWARD" => AdInfo.RewardedFormat,
            _ => ad.Format,
        },
        Network = ad?.Network ?? "",
        NetworkPlacement = ad?.NetworkPlacement ?? "",
        CreativeId = ad?.CreativeId ?? "",
        Placement = ad?.PlacementTag ?? "",
        Revenue = ad?.Revenue ?? -1,
        RevenuePrecision = ad?.RevenuePrecision ?? "",
        LatencyMs = ad?.LatencyMs ?? 0,
    };
}
