/*
 * Gets content onto the device before it is used. EnsureDownloadedAsync first asks whether a key
 * is there already and, if not and there is a network, lets DownloadBriefly start a download and
 * poll for its result. DownloadAssetInternalAsync does the work and the retries. Running downloads
 * share m_running, from which the one priority of the catalogue is derived. Finished downloads are
 * reported to AddressablePathHelper.
 */
using Engine.Content;
using Engine.Device;
using Engine.Loop;
using Foundation.Asynchronous;

namespace Core.AssetPacks;

/// <summary>Downloads. Callers wait three seconds at most; a slower download continues in the background.</summary>
public sealed partial class CDNAssetService
{
    /// <summary>
    /// 6 polls of 0.5 s make the three seconds; the time that the checks take comes on top.
    /// </summary>
    const int Polls = 6;
    const float PollSeconds = 0.5f;

    /// <summary>Retries of a download that arrives corrupted.</summary>
    const int MaxRetries = 3;

    const int FramesToRetry = 2;

    /// <summary>
    /// One entry per running download, duplicates included: if two run at Normal and one ends, the
    /// other still counts.
    /// </summary>
    readonly List<LoadingPriority> m_running = [];

    static bool HasInternetConnection => Platform.Network.Reachability != Reachability.None;

    public Promise<bool> EnsureDownloadedAsync(
        AssetReference? reference, bool retryOnDataProcessError, LoadingPriority priority = LoadingPriority.Normal) =>
        EnsureDownloadedAsync(reference?.Key, retryOnDataProcessError, priority);

    public async Promise<bool> EnsureDownloadedAsync(
        string? key, bool retryOnDataProcessError, LoadingPriority priority = LoadingPriority.Normal) =>
        !string.IsNullOrEmpty(key)
        && (await IsAssetDownloaded(key)
        || (HasInternetConnection && await DownloadBriefly(key, retryOnDataProcessError, priority)));

    /// <summary>One asset after the other; false for a label without any.</summary>
    public async Promise<bool> EnsureLabelDependenciesDownloadedAsync(
        string? label, bool retryOnDataProcessError, LoadingPriority priority = LoadingPriority.Normal)
    {
        if (await GetAssetsOfLabel(label) is not { Count: > 0 } keys) return false;
        foreach (string key in keys)
        {
            // The time limit holds for each asset, so four that take 2 s each keep the caller
            // waiting for about 8 s. The first failure ends the loop, and later keys aren't
            // requested.
            if (!await EnsureDownloadedAsync(key, retryOnDataProcessError, priority)) return false;
        }

        return true;
    }

    async Promise<bool> DownloadBriefly(string key, bool retries, LoadingPriority priority, CancellationToken ct = default)
    {
        // Neither awaited nor given the token, so a timeout or cancellation ends only the caller's
        // wait.
        DownloadAssetInternalAsync(key, retries ? MaxRetries : 0, priority).Forget();
        for (int i = 0; i < Polls; i++)
        {
            await Promise.Wait(PollSeconds, ct);
            if (await IsAssetDownloaded(key, ct)) return true;
        }

        return false;
    }

    async Promise DownloadAssetInternalAsync(string key, int retries, LoadingPriority priority)
    {
        m_running.Add(priority);
        UpdatePriority();
        // Only corrupted data is tried again: 3 retries allow 4 attempts, 0 allows one. Success or
        // another error leaves the loop at once.
        for (; ; retries--)
        {
            // Taken anew for each attempt, so the reported duration leaves out earlier attempts
            // and the frames between them.
            double startedAt = Time.SinceStart;
            var download = Catalogue.Download(key);
            await ((IOperation)download).ToPromise();
            download.Release();
            if (download.Error is not InvalidDataException || retries == 0)
            {
                m_running.Remove(priority);
                UpdatePriority();
                ReportDownloadOutcome(download.Status == AssetStatus.Succeeded, startedAt);
                return;
            }

            await Promise.WaitFrames(FramesToRetry);
        }
    }

    /// <summary>The priority holds for all loading, so the most urgent download decides.</summary>
    void UpdatePriority() => Catalogue.Priority = m_running.Count > 0 ? m_running.Max() : LoadingPriority.Normal;

    /// <summary>A failure without a network says nothing about the host.</summary>
    static void ReportDownloadOutcome(bool success, double startedAt)
    {
        if (!success && !HasInternetConnection) return;
        AddressablePathHelper.ReportRemoteDownloadResult(success);
        if (!success) return;
        // Reached only after a success; the duration is in milliseconds, so 1.25 s is sent as
        // 1250.
        TalvenAnalytics.SendEvent(new CdnDownloadAnalyticsEvent(success, (long)((Time.SinceStart - startedAt) * 1000),
            AddressablePathHelper.EffectiveBaseUrl, AddressablePathHelper.IsFallbackForced));
    }
}
