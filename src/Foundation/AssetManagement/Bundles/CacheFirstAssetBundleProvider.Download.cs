/*
 * Fetches an uncached bundle into the cache in the background, with one run per Request.Key.
 * DownloadBundleInBackground registers an operation in s_downloadingBundles before its first
 * await, then loops over attempts until the bundle is cached, an attempt succeeds or the retry
 * policy refuses another. Its key leaves the table at the end whatever the outcome, so waiting
 * requests must ask the cache to tell success from failure.
 */
using Engine.Loop;
using Foundation.Timing;

namespace Foundation;

/// <summary>Background downloads into the cache.</summary>
public sealed partial class CacheFirstAssetBundleProvider
{
    const int IdLength = 4;
    const float MaxRetryInterval = 20;

    /// <summary>By <see cref="Request.Key"/>; shared by all providers.</summary>
    static readonly Dictionary<string, BundleDownloadOperation> s_downloadingBundles = new(32);

    /// <summary>
    /// The static constructor runs once, so the reset is added once. It empties the table, since a
    /// leftover key would make a new request skip its download.
    /// </summary>
    static CacheFirstAssetBundleProvider() => FreshStart.Add(static () =>
    {
        s_downloadingBundles.Clear();
        HostFailed = null;
    });

    /// <summary>Called when a host didn't deliver and is about to be asked again, which may be the moment to name another.</summary>
    public static Action? HostFailed { get; set; }

    async Promise DownloadBundleInBackground(Request request)
    {
        string id = RandomString.GenerateFromCharset(IdLength, RandomString.UpperCaseLetters + RandomString.Digits);
        string what = $"asset bundle {request.Url} with hash {request.HashText}";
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
            // The entry is in the table before this yield, so a caller that goes on at once finds
            // it.
            await Promise.Yield();
            Log.Message($"[CacheFirstAssetBundleProvider] ({id}) Starting background download for {what}. "
                + $"AutoLoad: {!request.Handle.Location.IsDownloadOnly}, Crc: {request.Options.Crc}");

            // A synchronous wait may have fetched it meanwhile.
            while (!IsCached(request))
            {
                using var download = operation.Request = new BundleDownload(request.Url, operation.BundleName, operation.Hash);
                await Promise.WaitUntil(download, static download => download.IsDone);
                // Cleared before the using disposes the attempt, so the progress callbacks don't
                // read a finished one.
                operation.Request = null;
                if (download.HasSucceeded)
                {
                    Log.Message($"[CacheFirstAssetBundleProvider] ({id}) Successfully downloaded {what}. (Success, "
                        + $"{download.ResponseCode})");
                    return;
                }

                string failure = $"({id}) Failed to download {what}. Error: {download.Error}";
                if (!policy.GetNextBackoffInterval(out float interval))
                {
                    Log.Error(
                        $"[CacheFirstAssetBundleProvider] {failure}. No more retries left. Retries: {policy.CurrentRetries}");
                    return;
                }

                Log.Error($"[CacheFirstAssetBundleProvider] {failure} / {download.DataError}. Retrying in {interval} seconds. "
                    + $"Retries: {policy.CurrentRetries}");
                // Comes before the pause, so that a host named by the handler is in place when
                // RenewUrl builds the next address.
                if (download.Error != null) HostFailed?.Invoke();
                await Promise.Wait(interval);
                request.RenewUrl();
            }
        }
        finally
        {
            s_downloadingBundles.Remove(request.Key);
        }
    }
}
