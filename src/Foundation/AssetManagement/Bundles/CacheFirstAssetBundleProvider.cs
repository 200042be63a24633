namespace Foundation;

/// <summary>
/// A bundle provider for slow connections. An uncached bundle is downloaded in the background, with retries. The request waits
/// briefly, then falls back to another cached version, and keeps waiting only if there is none.
/// </summary>
public sealed partial class CacheFirstAssetBundleProvider : AssetBundleProvider
{
    /// <summary>Seconds that a request waits before it looks for another copy.</summary>
    public const float QuickDownloadTimeout = 3;

    public override void Provide(ProvideHandle handle)
    {
        var location = handle.Location;
        try
        {
            if (location.Data is not { } options)
            {
                Log.Warning("[CacheFirstAssetBundleProvider] AssetBundleRequestOptions is null for location "
                    + $"{location.InternalId}. Delegating to default provider.");
            }
            else if (location.IsRemote && BundleCache.TryParseHash(options.Hash, out var hash))
            {
                if (!BundleCache.IsVersionCached(options.BundleName, hash))
                {
                    ProvideByDownload(new Request(handle, options, hash));
                    return;
                }
                Log.Message($"[CacheFirstAssetBundleProvider] Asset bundle {options.BundleName} with hash {options.Hash} is "
                    + "already cached. Delegating to default provider.");
            }
        }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException(
                $"[CacheFirstAssetBundleProvider] Exception while providing {location}", e));
        }

        base.Provide(handle);
    }

    /// <summary>Appends the cached versions of a bundle under all of its names.</summary>
    public static void GetCachedAssetBundleVersions(string bundleName, List<BundleVersion> versions)
    {
        var names = new List<string>();
        var hashes = new List<UInt128>();
        GetBundleNameVariations(bundleName, names);
        foreach (string name in names)
        {
            hashes.Clear();
            BundleCache.GetCachedVersions(name, hashes);
            foreach (var hash in hashes) versions.Add(new BundleVersion(name, hash));
        }
    }

    /// <summary>The names under which a bundle may be cached: so far only its own.</summary>
    public static void GetBundleNameVariations(string bundleName, List<string> variations) => variations.Add(bundleName);

    void ProvideByDownload(Request request)
    {
        request.Handle.SetWaitForCompletionCallback(() => OnWaitForCompletion(request));
        // Its first step registers the download, so that the wait finds it.
        DownloadBundleInBackground(request).Forget();
        WaitForQuickDownloadOrFallbackAsync(request).Forget();
    }

    static BundleVersion? FindCachedVersion(Request request)
    {
        var versions = new List<BundleVersion>();
        GetCachedAssetBundleVersions(request.Options.BundleName, versions);
        int index = versions.FindIndex(version => version.Hash == request.Hash);
        return index >= 0 ? versions[index] : null;
    }

    /// <summary>A request for a bundle that isn't cached.</summary>
    sealed class Request(ProvideHandle handle, AssetBundleRequestOptions options, UInt128 hash)
    {
        public ProvideHandle Handle { get; } = handle;

        public AssetBundleRequestOptions Options { get; } = options;

        public UInt128 Hash { get; } = hash;

        public string HashText { get; } = BundleCache.ToText(hash);

        /// <summary>Requests for the same content share one download.</summary>
        public string Key { get; } = $"{options.BundleName}?hash={BundleCache.ToText(hash)}";

        /// <summary>The address of the latest try.</summary>
        public string Url { get; private set; } = UrlOf(handle, hash);

        /// <summary>A synchronous wait has completed the request already.</summary>
        public bool CompletedSynchronously { get; set; }

        /// <summary>For each try: the catalogue may have moved to another host since the last one.</summary>
        public void RenewUrl() => Url = UrlOf(Handle, Hash);

        public override string ToString() => $"{Options.BundleName} with hash {HashText}";

        static string UrlOf(ProvideHandle handle, UInt128 hash) => $"{AddressOf(handle.Location)}?hash={BundleCache.ToText(hash)}";
    }
}
