/*
 * Turns references into instances or loaded assets, each in an awaited and a blocking form. The
 * awaited ones end in Take and the blocking ones in TakeBlocking, which release a request only if
 * it yields nothing. DownloadAndInstantiateAssetAsync adds a short download through
 * DownloadBriefly before it creates the instance.
 */
using Engine.Content;
using Foundation.Asynchronous;

namespace Core.AssetPacks;

/// <summary>Loads references. Loaded assets stay loaded; an instance belongs to the caller.</summary>
public sealed partial class CDNAssetService
{
    public async Promise<SceneObject?> InstantiateAssetAsync(
        TemplateReference? reference, SceneObject? parent = null, CancellationToken ct = default) =>
        reference == null ? null : await Take(reference.Instantiate(parent), ct);

    /// <summary>Never downloads.</summary>
    public SceneObject? InstantiateAssetBlocking(TemplateReference? reference, SceneObject? parent = null) =>
        reference != null && IsAssetDownloadedBlocking(reference) ? TakeBlocking(reference.Instantiate(parent)) : null;

    /// <param name="fallback">Made in its place, without a parent, if the download takes too long.</param>
    public async Promise<SceneObject?> DownloadAndInstantiateAssetAsync(
        TemplateReference? reference, bool retryOnDataProcessError, TemplateReference? fallback = null,
        LoadingPriority priority = LoadingPriority.Normal, SceneObject? parent = null, CancellationToken ct = default)
    {
        if (reference == null) return null;
        if (!await IsAssetDownloaded(reference, ct))
        {
            // Without a network the result is null at once; the fallback isn't tried, even if it
            // is on the device.
            if (!HasInternetConnection) return null;
            // The fallback goes through the same steps but has no fallback of its own, so the
            // recursion ends after one more round. If both are too slow, the caller waits about 6
            // s and gets null.
            if (!await DownloadBriefly(reference.Key, retryOnDataProcessError, priority, ct))
                return await DownloadAndInstantiateAssetAsync(fallback, retryOnDataProcessError, priority: priority, ct: ct);
        }

        return await InstantiateAssetAsync(reference, parent, ct);
    }

    /// <summary>
    /// Waits without a cancellation token, so a failure gives null and doesn't throw.
    /// </summary>
    public async Promise<T?> LoadAssetAsync<T>(AssetReference<T>? reference) where T : class =>
        reference == null ? null : await Take(reference.Load(), default);

    /// <summary>
    /// Unlike InstantiateAssetBlocking, this doesn't check first whether the asset is downloaded.
    /// </summary>
    public T? LoadAssetBlocking<T>(AssetReference<T>? reference) where T : class =>
        reference == null ? null : TakeBlocking(reference.Load());

    /// <summary>A failed or cancelled request is released, so that it can't create an orphaned instance later.</summary>
    static async Promise<T?> Take<T>(AssetHandle<T> request, CancellationToken ct) where T : class
    {
        try { return await request.ToPromise(ct); }
        catch (Exception)
        {
            request.Release();
            // Looks at the caller's token, not at the exception's type: a cancellation that came
            // from elsewhere gives null.
            if (ct.IsCancellationRequested) throw;
            return null;
        }
    }

    static T? TakeBlocking<T>(AssetHandle<T> request) where T : class
    {
        // On success the handle is kept unreleased, unlike in AskBlocking, which has its answer
        // and needs the request no more.
        if (request.WaitForResult() is { } result) return result;
        request.Release();
        return null;
    }
}
