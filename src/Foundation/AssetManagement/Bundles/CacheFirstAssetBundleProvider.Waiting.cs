/*
 * Decides how a request for an uncached bundle ends: by handing it to the default provider or by
 * failing it. The asynchronous path waits for what is left of QuickDownloadTimeout, looks in the
 * cache, and waits on without a limit only while the download is still registered. The waits poll
 * s_downloadingBundles, where a missing key means that the download has ended, not that it
 * succeeded. OnWaitForCompletion may cut in during a pause; it sets CompletedSynchronously, which
 * the asynchronous path must check after its awaits so that it doesn't provide the handle a second
 * time.
 */
using System.Diagnostics;
using Foundation.Timing;

namespace Foundation;

/// <summary>How a request waits for its bundle.</summary>
public sealed partial class CacheFirstAssetBundleProvider
{
    /// <summary>Once a caller can't go on without the bundle, the pauses begin anew with this one.</summary>
    const float ImpatientInterval = 0.5f;

    /// <summary>
    /// Seconds between two looks at the table in the unlimited wait, so the end of a download is
    /// noticed about 0.1 seconds late at worst, plus a frame.
    /// </summary>
    const float CheckInterval = 0.1f;
    const float LogInterval = 5;

    async Promise WaitForQuickDownloadOrFallbackAsync(Request request)
    {
        if (s_downloadingBundles.TryGetValue(request.Key, out var download)) await WaitWithTimeout(request, download);
        if (request.CompletedSynchronously) return;
        if (IsCached(request))
        {
            Log.Message($"[CacheFirstAssetBundleProvider] Asset bundle {request} is cached after quick download timeout "
                + $"({QuickDownloadTimeout}s). Delegating to default provider.");
            await HandOverInNextFrame(request);
            return;
        }

        Log.Warning($"[CacheFirstAssetBundleProvider] Asset bundle {request} is not cached after quick download timeout "
            + $"({QuickDownloadTimeout}s). Checking for cached versions.");
        // FindCachedVersion accepts only the requested hash, so an older version of the bundle
        // doesn't end the wait here.
        if (FindCachedVersion(request) is { } version)
        {
            string hash = BundleCache.ToText(version.Hash);
            Log.Message($"[CacheFirstAssetBundleProvider] Using cached version of asset bundle {request.Options.BundleName} "
                + $"({version.BundleNameVariation}) with hash {hash}.");
            request.Options.Hash = hash;
            base.Provide(request.Handle);
            return;
        }

        Log.Error($"[CacheFirstAssetBundleProvider] No cached version matching hash {request.HashText} found for bundle "
            + $"{request.Options.BundleName}. Waiting for download to complete.");
        // Looked up again, since the download may have ended during the wait. If it has, the
        // default provider gets its own try.
        if (s_downloadingBundles.TryGetValue(request.Key, out download)) await WaitWithoutTimeout(request, download);
        else base.Provide(request.Handle);
    }

    async Promise WaitWithTimeout(Request request, BundleDownloadOperation download)
    {
        // Counted from the start of the download, not of this request: one that joins 1 second
        // after the start waits 2 more, and one that joins after 3 or more doesn't wait.
        float remaining = download.StartTime + QuickDownloadTimeout - TimeUtility.Time;
        if (remaining <= 0)
        {
            Log.Message("[CacheFirstAssetBundleProvider] Asset bundle download already timed out. Checking if it is cached.");
            return;
        }

        Log.Message($"[CacheFirstAssetBundleProvider] Waiting for quick download of asset bundle {request}. "
            + $"Timeout in {remaining}s. ({QuickDownloadTimeout}s) ({request.Url})");
        request.Handle.SetProgressCallbacks(
            () => download.Request?.Progress ?? 0,
            () => new DownloadStatus(request.Options.BundleSize, download.Request?.DownloadedBytes ?? 0, IsDone: false));
        download.Awaiters++;
        await Promise.Yield();
        while (remaining > 0)
        {
            await Promise.Yield();
            if (request.CompletedSynchronously) break;
            remaining -= TimeUtility.UnscaledDeltaTime;
            // A missing key ends the wait early, on success and on giving up alike; the caller
            // asks the cache which it was.
            if (s_downloadingBundles.ContainsKey(request.Key)) continue;
            Log.Message(
                $"[CacheFirstAssetBundleProvider] Asset bundle {request} download operation done before quick download timeout.");
            break;
        }

        await Promise.Yield();
        download.Awaiters--;
    }

    async Promise WaitWithoutTimeout(Request request, BundleDownloadOperation download)
    {
        // The policy belongs to the shared operation, so the change reaches the other waiters too.
        // A pause already running keeps its length; the new one counts from the next failure.
        download.RetryPolicy.SetMaxInterval(ImpatientInterval).SetMaxInterval(MaxRetryInterval);
        download.Awaiters++;
        float waited = 0, sinceLog = 0;
        while (s_downloadingBundles.ContainsKey(request.Key) && !request.CompletedSynchronously)
        {
            if (sinceLog > LogInterval)
            {
                sinceLog = 0;
                Log.Message($"[CacheFirstAssetBundleProvider] Waiting for asset bundle {request} download to complete. Total "
                    + $"time waited: {waited}s. URL: {request.Url}");
            }

            await Promise.Wait(CheckInterval);
            waited += CheckInterval;
            sinceLog += CheckInterval;
        }

        download.Awaiters--;
        if (request.CompletedSynchronously) return;
        if (IsCached(request))
        {
            Log.Message($"[CacheFirstAssetBundleProvider] Asset bundle {request} is cached after waiting for download to "
                + $"complete ({waited}s). Delegating to default provider.");
            await HandOverInNextFrame(request);
            return;
        }

        Log.Error($"[CacheFirstAssetBundleProvider] Asset bundle {request} is still not cached after waiting for download to "
            + $"complete ({waited}s). Failing the provide operation. URL: {request.Url}");
        // Without this answer the handle would stay open, as the background run has ended and this
        // path makes no further try.
        request.Handle.Complete(null, new CacheFirstAssetBundleProviderException(
            $"Asset bundle {request} is not cached after waiting for download to complete ({waited}s)."));
    }

    async Promise HandOverInNextFrame(Request request)
    {
        await Promise.Yield();
        // Checked again after the yield: a synchronous wait in between has already called
        // base.Provide.
        if (!request.CompletedSynchronously) base.Provide(request.Handle);
    }

    /// <summary>A synchronous wait: gives the download a short time, then takes what there is.</summary>
    /// <returns>False, since the default provider goes on from here.</returns>
    bool OnWaitForCompletion(Request request)
    {
        if (request.CompletedSynchronously) return false;
        // Set before the blocking work, because ProvideHandle.WaitForCompletion calls this again
        // until the handle is done.
        request.CompletedSynchronously = true;
        var download = s_downloadingBundles.GetValueOrDefault(request.Key)?.Request;
        if (download != null)
        {
            Log.Message("[CacheFirstAssetBundleProvider] WaitForCompletion: blocking on in-flight download of asset bundle "
                + $"{request} for up to {QuickDownloadTimeout}s. URL: {request.Url}");
            // Measured in real time, since no frames pass while this loop blocks the thread.
            long start = Stopwatch.GetTimestamp();
            while (!download.IsDone && Stopwatch.GetElapsedTime(start).TotalSeconds < QuickDownloadTimeout) Thread.Sleep(1);
        }

        if (IsCached(request))
        {
            Log.Message($"[CacheFirstAssetBundleProvider] WaitForCompletion: asset bundle {request} is cached. "
                + $"Delegating to default provider. URL: {request.Url}");
        }
        else if (FindCachedVersion(request) is { } version)
        {
            string hash = BundleCache.ToText(version.Hash);
            Log.Warning($"[CacheFirstAssetBundleProvider] WaitForCompletion: falling back to cached version {hash} "
                + $"of asset bundle {request.Options.BundleName} (requested {request.HashText}). URL: {request.Url}");
            request.Options.Hash = hash;
        }
        else
        {
            Log.Warning("[CacheFirstAssetBundleProvider] WaitForCompletion: no cached version of asset bundle "
                + $"{request.Options.BundleName} matching the requested hash {request.HashText}. Delegating to default provider "
                + $"for a blocking download. URL: {request.Url}");
            download?.Abort();
        }

        base.Provide(request.Handle);
        return false;
    }

    static bool IsCached(Request request) => BundleCache.IsVersionCached(request.Options.BundleName, request.Hash);
}
