using System.Diagnostics.CodeAnalysis;
using Core.AssetPacks;
using Core.Events;
using Core.Gameplay;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>Knows whether the screens of an event or offer are on this device, and has them fetched if they aren't.</summary>
public sealed class LiveOpsAssetService : Service<LiveOpsAssetService>, IEventHandler<MainSequenceStartedEvent>
{
    const float BlockingProbeInterval = 1;
    const int MaxConcurrentDownloads = 2;
    const float MaxSlotHoldSeconds = 90, SlotHoldPollInterval = 1, MaxBackendWaitSeconds = 45;

    [Authored] List<EventAssetPack> m_eventAssetPacks = [];

    readonly HashSet<string> m_readyLabels = [];
    readonly Dictionary<string, double> m_nextBlockingProbe = [];

    /// <summary>Queued or running.</summary>
    readonly HashSet<string> m_activeDownloads = [];

    readonly List<string> m_downloadQueue = [];
    int m_runningDownloads;
    bool m_isPeeking;

    /// <summary>Raised once for each pack, with its feature's key.</summary>
    public event Action<string>? EventReady;

    public static int PlayerLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    public IReadOnlyList<EventAssetPack> Packs => m_eventAssetPacks;

    public override int ExecutionOrder => 2;

    static bool IsBackendConnecting => BackendService.Instance.IsConfigured && !BackendService.Instance.IsConnected;

    public static bool IsReady(string featureKey) => Instance.IsEventReady(featureKey);

    /// <summary>Asks something that depends on packs, while none is fetched or announced as ready.</summary>
    public static T Peek<T>(Func<T> question)
    {
        Instance.m_isPeeking = true;
        try { return question(); }
        finally { Instance.m_isPeeking = false; }
    }

    /// <summary>For a tap on a feature's button: tells the player if its pack is missing.</summary>
    public static bool CheckReadyOrWarn(string featureKey)
    {
        if (IsReady(featureKey)) return true;
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(Loc.Get("_noInternetInfo"));
        return false;
    }

    public static async Promise WaitForBackendSettledAsync()
    {
        double deadline = Time.UnscaledNow + MaxBackendWaitSeconds;
        while (IsBackendConnecting && Time.UnscaledNow < deadline) await Promise.Yield();
    }

    public override void OnCreate()
    {
        EventManager.AddListener<MainSequenceStartedEvent>(this);
        TryDownloadEventAssets();
    }

    public void OnEventReceived(ref MainSequenceStartedEvent evt) => TryDownloadEventAssets();

    public bool HasPack(string featureKey) => TryGetPack(featureKey, out _);

    public bool TryGetPack(string featureKey, [NotNullWhen(true)] out EventAssetPack? pack)
    {
        foreach (var each in m_eventAssetPacks)
        {
            pack = each;
            if (each.FeatureKey == featureKey) return true;
        }

        pack = null;
        return false;
    }

    /// <summary>Cheap enough for every frame: a missing pack is looked for once a second, and its download is started.</summary>
    public bool IsEventReady(string featureKey)
    {
        if (!TryGetPack(featureKey, out var pack)) return false;
        string label = pack.AssetLabel;
        if (m_readyLabels.Contains(label)) return true;
        if (m_isPeeking) return CDNAssetService.Instance.AreLabelDependenciesDownloadedBlocking(label);
        if (Time.UnscaledNow < m_nextBlockingProbe.GetValueOrDefault(label)) return false;

        m_nextBlockingProbe[label] = Time.UnscaledNow + BlockingProbeInterval;
        bool isThere = CDNAssetService.Instance.AreLabelDependenciesDownloadedBlocking(label);
        if (isThere) MarkReady(pack);
        else EnsureEventAssetsDownloadedAsync(featureKey).Forget();
        return isThere;
    }

    /// <summary>
    /// Packs are downloaded in the order of their requests, two at a time, once the first connection to the server is made. A
    /// second request doesn't wait for the first: it returns false, and <see cref="EventReady"/> is raised at the end.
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

    void MarkReady(EventAssetPack pack)
    {
        if (m_readyLabels.Add(pack.AssetLabel)) Listeners.Notify(EventReady, pack.FeatureKey);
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
