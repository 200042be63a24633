namespace Foundation;

/// <summary>Where a bundle is: a label or path of the catalogue, or an address on the net.</summary>
/// <param name="IsDownloadOnly">Only cache the bundle, without loading it.</param>
public sealed record BundleLocation(string InternalId, AssetBundleRequestOptions? Data = null, bool IsDownloadOnly = false)
{
    public bool IsRemote => InternalId.StartsWith("http", StringComparison.OrdinalIgnoreCase);

    public override string ToString() => InternalId;
}
