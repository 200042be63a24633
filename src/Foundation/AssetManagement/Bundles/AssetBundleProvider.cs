/*
 * Completes a ProvideHandle with an opened bundle or with an exception. Provide tries the shipped
 * content, then the cache, then a BundleDownload, which puts the bundle into the BundleCache, from
 * where it is opened like one cached earlier. Only the download finishes after Provide has
 * returned.
 */
using Engine.Content;

namespace Foundation;

/// <summary>Provides bundles: at once from the disk, or else by a download, which isn't retried.</summary>
public class AssetBundleProvider
{
    public virtual void Provide(ProvideHandle handle)
    {
        var location = handle.Location;
        try
        {
            if (!location.IsRemote) handle.Complete(OpenLocal(location));
            else if (TryOpenCached(location) is { } bundle) handle.Complete(bundle);
            else Download(handle);
        }
        catch (Exception e)
        {
            // A missing local bundle or unusable metadata throws further down and reaches the
            // requester here, as a failed handle.
            handle.Complete(null, e);
        }
    }

    public void Release(AssetBundle bundle) => bundle.Unload();

    /// <summary>Where the catalogue wants it to be fetched from.</summary>
    protected static string AddressOf(BundleLocation location) =>
        Catalogue.AddressTransform?.Invoke(location.InternalId) ?? location.InternalId;

    static AssetBundle OpenLocal(BundleLocation location)
    {
        var request = Catalogue.Locate(location.InternalId);
        var keys = request.WaitForResult();
        request.Release();
        return keys is { Count: > 0 }
            ? new AssetBundle(keys)
            : throw new FileNotFoundException($"There is no bundle {location}.");
    }

    static AssetBundle? TryOpenCached(BundleLocation location)
    {
        var (name, hash) = IdentityOf(location);
        return BundleCache.IsVersionCached(name, hash) ? new AssetBundle(BundleCache.FolderOf(name, hash)) : null;
    }

    /// <summary>
    /// A remote bundle needs options with a parsable, nonzero hash even if it is already cached,
    /// because name and hash form its folder in the cache.
    /// </summary>
    static (string Name, UInt128 Hash) IdentityOf(BundleLocation location) =>
        location.Data is { } options && BundleCache.TryParseHash(options.Hash, out var hash)
            ? (options.BundleName, hash)
            : throw new ArgumentException($"Nothing says what the bundle at {location} should be.");

    static void Download(ProvideHandle handle)
    {
        var (name, hash) = IdentityOf(handle.Location);
        var download = new BundleDownload(AddressOf(handle.Location), name, hash);
        handle.SetProgressCallbacks(
            () => download.Progress,
            () => new DownloadStatus(handle.Location.Data!.BundleSize, download.DownloadedBytes, handle.IsDone));
        handle.SetWaitForCompletionCallback(Finish);
        // Finish is handed out twice, to whoever blocks on the handle and to the promise, so it
        // can be called again after the handle is complete; its first check makes that call do
        // nothing.
        Promise.WaitUntil(Finish).Forget();

        bool Finish()
        {
            if (handle.IsDone) return true;
            if (!download.IsDone) return false;
            // Both errors are read before the download is disposed of. DataError is null when the
            // transfer itself failed, so the two never compete.
            string? error = download.Error ?? download.DataError;
            download.Dispose();
            if (error == null) handle.Complete(TryOpenCached(handle.Location));
            else handle.Complete(null, new IOException($"Bundle {name} can't be downloaded from {handle.Location}: {error}"));
            return true;
        }
    }
}
