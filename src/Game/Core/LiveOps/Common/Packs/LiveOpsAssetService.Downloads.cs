using Core.AssetPacks;
using DorvoBrumo.Backend;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>
/// Packs are downloaded in request order, two at a time, after the first connection to the server has finished.
/// </summary>
public sealed partial class LiveOpsAssetService
{
    const int MaxConcurrentDownloads = 2;
    const float MaxSlotHoldSeconds = 90, SlotHoldPollInterval = 1, MaxBackendWaitSeconds = 45;

    /// <summary>Queued or running.</summary>
    readonly HashSet<string> m_activeDownloads = [];

    readonly List<string> m_downloadQueue = [];
    int m_runningDownloads;

    static bool IsBackendConnecting => BackendService.Instance.IsConfigured && !BackendService.Instance.IsConnected;

    public static async Promise WaitForBackendSettledAsync()
    {
        double deadline = Time.UnscaledNow + MaxBackendWaitSeconds;
        while (IsBackendConnecting && Time.UnscaledNow < deadline) await Promise.Yield();
    }

    /// <summary>
    /// A second request doesn't wait for the first: it returns false, and <see cref="EventReady"/> is raised at the end.
    /// </summary>
    public async Promise<bool> EnsureEventAssetsDownloadedAsync(string featureKey)
    {
        if (!TryGetPack(featureKey, out var pack)) return false;
        string label = pack.AssetLabel;
        if (m_readyLabels.Contains(label)) return true;
        if (!m_activeDownloads.Add(label)) return false;

        m_downloadQueue.Add(label);
        try
        {
            await WaitForBackendSettledAsync();
            while (m_runningDownloads >= MaxConcurrentDownloads || m_downloadQueue[0] != label) await Promise.Yield();
            m_downloadQueue.Remove(label);
            bool success = await DownloadInSlotAsync(label);
            if (success) MarkReady(pack);
            return success;
        }
        finally
        {
            m_downloadQueue.Remove(label);
            m_activeDownloads.Remove(label);
        }
    }

    void TryDownloadEventAssets()
    {
        foreach (var pack in m_eventAssetPacks)
        {
            if (pack.AssetLabel.Length > 0 && pack.DownloadStartLevel <= PlayerLevel + 1)
                EnsureEventAssetsDownloadedAsync(pack.FeatureKey).Forget();
        }
    }

    /// <summary>A download that reports a failure may still complete, so the slot is held while that is polled.</summary>
    async Promise<bool> DownloadInSlotAsync(string label)
    {
        m_runningDownloads++;
        try
        {
            bool success = await CDNAssetService.Instance.EnsureLabelDependenciesDownloadedAsync(
                label, retryOnDataProcessError: true, Engine.Content.LoadingPriority.Low);
            for (float held = 0; !success && held < MaxSlotHoldSeconds; held += SlotHoldPollInterval)
            {
                await Promise.Wait(SlotHoldPollInterval);
                success = await CDNAssetService.Instance.AreLabelDependenciesDownloadedAsync(label);
            }

            return success;
        }
        finally { m_runningDownloads--; }
    }
}
