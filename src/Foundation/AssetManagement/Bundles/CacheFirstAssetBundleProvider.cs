/*
 * Sends remote bundles that aren't cached through a background download, and the rest straight to
 * the default provider. ProvideByDownload starts two routines that share a Request and meet in
 * s_downloadingBundles: one downloads and removes its key at the end, the other polls for that
 * removal and then asks the cache. A synchronous wait enters through OnWaitForCompletion, which
 * takes the handle over by setting CompletedSynchronously; the asynchronous routine checks this
 * flag after its pauses and then leaves the handle alone. The cached copy used as a fallback must
 * have the requested hash.
 */
using System.Diagnostics;
using Engine.Objects;
using Foundation.AssetManagement;
using Foundation.Timing;

namespace Foundation;

/// <summary>
/// A bundle provider for slow connections. An uncached bundle is downloaded in the background, with retries. The request waits
/// briefly, then falls back to another cached version, and keeps waiting only if there is none.
/// </summary>
public sealed class CacheFirstAssetBundleProvider : AssetBundleProvider
{
    /// <summary>Seconds that a request waits before it looks for another copy.</summary>
    public const float QuickDownloadTimeout = 3;

    /// <summary>Once a caller can't go on without the bundle, the pauses begin anew with this one.</summary>
    const float ImpatientInterval = 0.5f;

    const float CheckInterval = 0.1f;
    const float LogInterval = 5;
    const int IdLength = 4;
    /// <summary>
    /// Seconds; the longest pause between two attempts, and the cap that WaitWithoutTimeout
    /// restores.
    /// </summary>
    const float MaxRetryInterval = 20;

    /// <summary>By <see cref="Request.Key"/>; shared by all providers.</summary>
    static readonly Dictionary<string, BundleDownloadOperation> s_downloadingBundles = new(32);

    /// <summary>Called when a host didn't deliver and is about to be asked again, which may be the moment to name another.</summary>
    public static Action? HostFailed { get; set; }

    /// <summary>
    /// Returns early only after ProvideByDownload has taken the handle. The other ways through, a
    /// caught exception included, reach the default provider at the end.
    /// </summary>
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
            // The list is reused for each name; without this the hashes of one name could be
            // listed again under the next.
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

    /// <summary>
    /// Picks the first cached copy with the requested hash, or null. Copies of other versions are
    /// passed over, so a match can differ from the request in name but not in hash. While
    /// GetBundleNameVariations adds only the bundle's own name, the name is the same too.
    /// </summary>
    static BundleVersion? FindCachedVersion(Request request)
    {
        var versions = new List<BundleVersion>();
        GetCachedAssetBundleVersions(request.Options.BundleName, versions);
        int index = versions.FindIndex(version => version.Hash == request.Hash);
        return index >= 0 ? versions[index] : null;
    }

    /// <summary>
    /// Tries in order the rest of the quick wait, the exact version in the cache, a copy found by
    /// FindCachedVersion, and then the running download, or the default provider if that has ended.
    /// </summary>
    async Promise WaitForQuickDownloadOrFallbackAsync(Request request)
    {
        if (s_downloadingBundles.TryGetValue(request.Key, out var download)) await WaitWithTimeout(request, download);
        // OnWaitForCompletion owns the handle by now. Providing it again could lead to a second
        // answer, on which ProvideHandle.Complete throws.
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
        if (FindCachedVersion(request) is { } version)
        {
            string hash = BundleCache.ToText(version.Hash);
            Log.Message($"[CacheFirstAssetBundleProvider] Using cached version of asset bundle {request.Options.BundleName} "
                + $"({version.BundleNameVariation}) with hash {hash}.");
            // The match has the requested hash, so this changes at most how its text is written.
            request.Options.Hash = hash;
            base.Provide(request.Handle);
            return;
        }

        Log.Error($"[CacheFirstAssetBundleProvider] No cached version matching hash {request.HashText} found for bundle "
            + $"{request.Options.BundleName}. Waiting for download to complete.");
        // A missing key means that the background run has ended and the cache still lacked the
        // bundle when asked; the default provider then makes its own try.
        if (s_downloadingBundles.TryGetValue(request.Key, out download)) await WaitWithoutTimeout(request, download);
        else base.Provide(request.Handle);
    }

    /// <summary>
    /// Waits for the rest of the quick period, measured from the start of the download. With a
    /// start at 10 and a request at 11.5, remaining is 10 + 3 - 11.5 = 1.5 seconds; from 13 on it
    /// is zero or less and the method returns at once. It reports no result: the caller reads the
    /// flag and the cache.
    /// </summary>
    async Promise WaitWithTimeout(Request request, BundleDownloadOperation download)
    {
        float remaining = download.StartTime + QuickDownloadTimeout - TimeUtility.Time;
        if (remaining <= 0)
        {
            Log.Message("[CacheFirstAssetBundleProvider] Asset bundle download already timed out. Checking if it is cached.");
            return;
        }

        Log.Message($"[CacheFirstAssetBundleProvider] Waiting for quick download of asset bundle {request}. "
            + $"Timeout in {remaining}s. ({QuickDownloadTimeout}s) ({request.Url})");
        // The callbacks read the current attempt at each call, so they follow the retries and fall
        // to 0 in the pause between two. IsDone stays false because the default provider still has
        // to answer the handle.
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
            if (s_downloadingBundles.ContainsKey(request.Key)) continue;
            Log.Message(
                $"[CacheFirstAssetBundleProvider] Asset bundle {request} download operation done before quick download timeout.");
            break;
        }

        await Promise.Yield();
        download.Awaiters--;
    }

    /// <summary>
    /// Polls until the background run removes its key or a synchronous wait takes over. It has no
    /// time limit of its own and lasts as long as the run and its retries.
    /// </summary>
    async Promise WaitWithoutTimeout(Request request, BundleDownloadOperation download)
    {
        // Lowers the cap to 0.5 and raises it to 20 again on the policy that the download loop
        // asks after its next failure. A pause that has already begun isn't shortened.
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
            // Adds the nominal interval, not measured time, so the logged total is an estimate.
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
        request.Handle.Complete(null, new CacheFirstAssetBundleProviderException(
            $"Asset bundle {request} is not cached after waiting for download to complete ({waited}s)."));
    }

    async Promise HandOverInNextFrame(Request request)
    {
        await Promise.Yield();
        // A synchronous wait during the yield would already have provided the handle.
        if (!request.CompletedSynchronously) base.Provide(request.Handle);
    }

    /// <summary>A synchronous wait: gives the download a short time, then takes what there is.</summary>
    /// <returns>False, since the default provider goes on from here.</returns>
    bool OnWaitForCompletion(Request request)
    {
        // ProvideHandle.WaitForCompletion calls this in a loop, so later calls must leave at once
        // instead of providing again.
        if (request.CompletedSynchronously) return false;
        // Set before the handle is answered, so the flag means that the synchronous path has taken
        // over, not that the bundle is ready.
        request.CompletedSynchronously = true;
        // Null when no download is registered and also in the pause between two attempts; then
        // nothing is waited for and the cache decides at once.
        var download = s_downloadingBundles.GetValueOrDefault(request.Key)?.Request;
        if (download != null)
        {
            Log.Message("[CacheFirstAssetBundleProvider] WaitForCompletion: blocking on in-flight download of asset bundle "
                + $"{request} for up to {QuickDownloadTimeout}s. URL: {request.Url}");
            // Allows 3 seconds from this call, however long the attempt has run. Stopwatch
            // measures real time, as no frames pass while the loop blocks the thread.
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
            // Ends the attempt in flight before the default provider fetches the same bundle. The
            // background loop asks the cache before each attempt, so it stops if that fetch has
            // put the bundle there.
            download?.Abort();
        }

        base.Provide(request.Handle);
        return false;
    }

    static bool IsCached(Request request) => BundleCache.IsVersionCached(request.Options.BundleName, request.Hash);

    /// <summary>
    /// Registers one operation per key and makes attempts until the bundle is cached, one succeeds
    /// or the policy allows no more. The outcome isn't returned: waiters notice that the key is
    /// gone and ask the cache.
    /// </summary>
    async Promise DownloadBundleInBackground(Request request)
    {
        string id = RandomString.GenerateFromCharset(IdLength, RandomString.UpperCaseLetters + RandomString.Digits);
        string what = $"asset bundle {request.Url} with hash {request.HashText}";
        // No await lies between this check and the entry below, so another request on the same
        // thread can't slip in and start a second download for the key.
        if (s_downloadingBundles.ContainsKey(request.Key))
        {
            Log.Message($"[CacheFirstAssetBundleProvider] ({id}) Asset bundle {request.Url} is already being downloaded in the "
                + "background. Skipping.");
            return;
        }

        var policy = RetryPolicy.Exponential(firstInterval: 4, MaxRetryInterval, maxRetries: 10);
        var operation = new BundleDownloadOperation(request.Options.BundleName, request.Hash, TimeUtility.Time, policy);
        s_downloadingBundles[request.Key] = operation;
        try
        {
            await Promise.Yield();
            Log.Message($"[CacheFirstAssetBundleProvider] ({id}) Starting background download for {what}. "
                + $"AutoLoad: {!request.Handle.Location.IsDownloadOnly}, Crc: {request.Options.Crc}");

            // A synchronous wait may have fetched it meanwhile.
            while (!IsCached(request))
            {
                using var download = operation.Request = new BundleDownload(request.Url, operation.BundleName, operation.Hash);
                await Promise.WaitUntil(download, static download => download.IsDone);
                // Null during the pause, so a synchronous wait doesn't block on an attempt that
                // has ended.
                operation.Request = null;
                if (download.HasSucceeded)
                {
                    Log.Message($"[CacheFirstAssetBundleProvider] ({id}) Successfully downloaded {what}. (Success, "
                        + $"{download.ResponseCode})");
                    return;
                }

                string failure = $"({id}) Failed to download {what}. Error: {download.Error}";
                // False ends the run. HostFailed isn't called then, as no further attempt follows.
                if (!policy.GetNextBackoffInterval(out float interval))
                {
                    Log.Error(
                        $"[CacheFirstAssetBundleProvider] {failure}. No more retries left. Retries: {policy.CurrentRetries}");
                    return;
                }

                Log.Error($"[CacheFirstAssetBundleProvider] {failure} / {download.DataError}. Retrying in {interval} seconds. "
                    + $"Retries: {policy.CurrentRetries}");
                // Runs before the pause and RenewUrl, so a handler can change the host that the
                // next address uses. A failure without Error, such as one with only DataError set,
                // doesn't notify the listeners.
                if (download.Error != null) Listeners.Notify(HostFailed);
                await Promise.Wait(interval);
                request.RenewUrl();
            }
        }
        finally
        {
            // In the finally block, since a key left behind by an exception would block later
            // downloads of this bundle and keep WaitWithoutTimeout polling.
            s_downloadingBundles.Remove(request.Key);
        }
    }

    /// <summary>A request for a bundle that isn't cached.</summary>
    sealed class Request(ProvideHandle handle, AssetBundleRequestOptions options, UInt128 hash)
    {
        public ProvideHandle Handle { get; } = handle;

        public AssetBundleRequestOptions Options { get; } = options;

        /// <summary>
        /// The version asked for; it stays the same when a fallback rewrites Options.Hash.
        /// </summary>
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

        /// <summary>
        /// The hash is part of the URL, so two versions of a bundle at one address have different
        /// URLs.
        /// </summary>
        static string UrlOf(ProvideHandle handle, UInt128 hash) => $"{AddressOf(handle.Location)}?hash={BundleCache.ToText(hash)}";
    }
}

/// <summary>A background download of a bundle, shared by any number of requests.</summary>
/// <param name="startTime">Seconds on the clock of the game.</param>
sealed class BundleDownloadOperation(string bundleName, UInt128 hash, float startTime, RetryPolicy retryPolicy)
{
    public string BundleName { get; } = bundleName;

    public UInt128 Hash { get; } = hash;

    public float StartTime { get; } = startTime;

    /// <summary>Set by a caller that can't go on without the bundle, to make it retry sooner.</summary>
    public RetryPolicy RetryPolicy { get; } = retryPolicy;

    /// <summary>The current attempt; null between two.</summary>
    public BundleDownload? Request { get; set; }

    /// <summary>How many requests wait for it.</summary>
    public int Awaiters { get; set; }
}

/// <summary>A bundle as the <see cref="BundleCache"/> holds it.</summary>
/// <param name="BundleNameVariation">The name under which it is kept.</param>
public readonly record struct BundleVersion(string BundleNameVariation, UInt128 Hash);

/// <summary>Thrown when a bundle can't be provided.</summary>
public sealed class CacheFirstAssetBundleProviderException(string message) : Exception(message);
