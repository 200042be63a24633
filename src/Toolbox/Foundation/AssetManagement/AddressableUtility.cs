using Engine.Content;

namespace Foundation;

public static class AddressableUtility
{
    /// <summary>Whether an asset ships with the game, or its bundle is cached in some version, however old.</summary>
    public static bool AnyVersionCached(AssetReference reference)
    {
        var request = Catalogue.Locate(reference.Key);
        bool isFound = request.WaitForResult() is { Count: > 0 };
        request.Release();
        if (!isFound)
        {
            Log.Error($"[AddressableUtility] No resource locations found for asset reference {reference}");
            return false;
        }

        if (Catalogue.RemotePackOf(reference.Key) is not { } pack) return true;
        var hashes = new List<UInt128>();
        BundleCache.GetCachedVersions(BundlePackSource.BundleNameOf(pack), hashes);
        return hashes.Count > 0;
    }
}
