namespace DorvoBrumo.Ads;

/// <summary>The formats in which ads are shown.</summary>
public enum AdKind
{
    Interstitial,
    Rewarded,
    Banner,
}
