namespace DorvoBrumo.Ads;

/// <summary>The last ad that was loaded for a unit.</summary>
public sealed record LoadedAd(string Network, string CreativeId, double Revenue, double LoadedAtMs);
