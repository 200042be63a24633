namespace DorvoBrumo.Ads;

/// <summary>What the mediation SDK knows of an ad.</summary>
public sealed record AdInfo
{
    public const string InterstitialFormat = "INTER";
    public const string RewardedFormat = "REWARDED";
    public const string BannerFormat = "BANNER";

    public string AdUnit { get; init; } = "";
    public string Format { get; init; } = "";
    public string Network { get; init; } = "";
    public string NetworkPlacement { get; init; } = "";
    public string CreativeId { get; init; } = "";
    public string Placement { get; init; } = "";

    /// <summary>Dollars for one impression; -1 if unknown.</summary>
    public double Revenue { get; init; } = -1;

    public string RevenuePrecision { get; init; } = "";
    public long LatencyMs { get; init; }

    public static string FormatOf(AdKind kind) => kind switch
    {
        AdKind.Interstitial => InterstitialFormat,
        AdKind.Rewarded => RewardedFormat,
        _ => BannerFormat,
    };
}
