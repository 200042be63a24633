namespace Core.AssetPacks;

/// <summary>The host for remote content: the one in the remote settings, the default, or the fallback after failures.</summary>
public static class AddressablePathHelper
{
    const string OverrideKey = "asset_cdn_base_url";
    const string Marker = "/dorvo-brumo/v1/";
    const string PlatformName = "Android";
    const int FailuresToFallBack = 3;

    static int s_consecutiveFailures;

    public static string RemoteLoadPath =>
        $"{EffectiveBaseUrl}{Marker}{Environment}/{PlatformName}/{BuildParameters.Instance.BuildNumber}";

    public static string EffectiveBaseUrl =>
        IsFallbackForced ? FallbackBaseUrl
        : Config.TryGet(OverrideKey, out string? raw) && Normalize(raw) is { } url ? url
        : DefaultBaseUrl;

    public static bool IsOverrideActive => EffectiveBaseUrl != DefaultBaseUrl;

    /// <summary>Once set, the fallback host is used for the rest of the run.</summary>
    public static bool IsFallbackForced { get; private set; }

    static string DefaultBaseUrl => CDNAssetService.Instance.BaseUrl;

    static string FallbackBaseUrl => CDNAssetService.Instance.FallbackBaseUrl;

    static string Environment =>
        BuildParameters.Instance.CDNEnvironment is var name && string.IsNullOrWhiteSpace(name) ? "dev" : name;

    public static void ReportRemoteDownloadResult(bool success)
    {
        if (success) s_consecutiveFailures = 0;
        if (success || FallbackBaseUrl.Length == 0 || EffectiveBaseUrl == FallbackBaseUrl) return;
        if (++s_consecutiveFailures < FailuresToFallBack) return;
        Log.Warning($"[CDN] {s_consecutiveFailures} consecutive download failures on '{EffectiveBaseUrl}' — falling back to "
            + $"'{FallbackBaseUrl}' for the rest of the session.");
        IsFallbackForced = true;
    }

    /// <summary>Points a remote address at the host in use; local ones stay as they are.</summary>
    public static string RedirectToFallback(string internalId)
    {
        if (!internalId.StartsWith("http", StringComparison.OrdinalIgnoreCase)) return internalId;
        int marker = internalId.IndexOf(Marker, StringComparison.Ordinal);
        return marker > 0 ? EffectiveBaseUrl + internalId[marker..] : internalId;
    }

    /// <summary>Null unless it is a plain web URL.</summary>
    static string? Normalize(string? raw)
    {
        string? url = raw?.Trim().TrimEnd('/');
        return Uri.TryCreate(url, UriKind.Absolute, out var uri)
            && uri is { Scheme: "https" or "http", Query: "", Fragment: "", UserInfo: "" } ? url : null;
    }
}
