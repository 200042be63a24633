using Engine.Content;

namespace Foundation;

/// <summary>Provides the catalogue's remote packs, each as one bundle.</summary>
public sealed class BundlePackSource : IPackSource
{
    readonly CacheFirstAssetBundleProvider m_provider = new();

    /// <summary>The name of a pack's bundle in the <see cref="BundleCache"/>.</summary>
    public static string BundleNameOf(AssetPack pack) => pack.Label.Replace('/', '_');

    public bool IsDownloaded(AssetPack pack) =>
        BundleCache.TryParseHash(pack.Hash, out var hash) && BundleCache.IsVersionCached(BundleNameOf(pack), hash);

    public IPackRequest Open(AssetPack pack)
    {
        var options = new AssetBundleRequestOptions { BundleName = BundleNameOf(pack), Hash = pack.Hash, BundleSize = pack.Size };
        var handle = new ProvideHandle(new BundleLocation(pack.Url, options));
        m_provider.Provide(handle);
        return handle;
    }
}

/// <summary>Where a bundle is: a label or path of the catalogue, or an address on the net.</summary>
/// <param name="IsDownloadOnly">Only cache the bundle, without loading it.</param>
public sealed record BundleLocation(string InternalId, AssetBundleRequestOptions? Data = null, bool IsDownloadOnly = false)
{
    public bool IsRemote => InternalId.StartsWith("http", StringComparison.OrdinalIgnoreCase);

    public override string ToString() => InternalId;
}
