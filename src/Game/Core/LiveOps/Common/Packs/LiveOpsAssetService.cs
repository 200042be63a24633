using Core.AssetPacks;
using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.Texts;
using Engine.Loop;

namespace Core.LiveOps;

/// <summary>Knows whether the screens of an event or offer are on this device, and has them fetched if they aren't.</summary>
public sealed partial class LiveOpsAssetService : Service<LiveOpsAssetService>, IEventHandler<MainSequenceStartedEvent>
{
    const float BlockingProbeInterval = 1;

    readonly HashSet<string> m_readyLabels = [];
    readonly Dictionary<string, double> m_nextBlockingProbe = [];

    [Authored] List<EventAssetPack> m_eventAssetPacks = [];

    /// <summary>Raised once for each pack, with its feature's key.</summary>
    public event Action<string>? EventReady;

    public static int PlayerLevel => LevelController.Instance != null ? LevelController.Instance.Level : 0;

    public IReadOnlyList<EventAssetPack> Packs => m_eventAssetPacks;

    public override int ExecutionOrder => 2;

    public static bool IsReady(string featureKey) => Instance.IsEventReady(featureKey);

    /// <summary>For a tap on a feature's button: tells the player if its pack is missing.</summary>
    public static bool CheckReadyOrWarn(string featureKey)
    {
        if (IsReady(featureKey)) return true;
        var warning = UIController.Instance != null ? UIController.Instance.WarningTextPlayer : null;
        if (warning != null) warning.ShowWarning(Loc.Get("_noInternetInfo"));
        return false;
    }

    public override void OnCreate()
    {
        EventManager.AddListener<MainSequenceStartedEvent>(this);
        TryDownloadEventAssets();
    }

    public void OnEventReceived(ref MainSequenceStartedEvent evt) => TryDownloadEventAssets();

    public bool HasPack(string featureKey) => TryGetPack(featureKey, out _);

    public bool TryGetPack(string featureKey, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out EventAssetPack? pack)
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
        if (Time.UnscaledNow < m_nextBlockingProbe.GetValueOrDefault(label)) return false;

        m_nextBlockingProbe[label] = Time.UnscaledNow + BlockingProbeInterval;
        bool isThere = CDNAssetService.Instance.AreLabelDependenciesDownloadedBlocking(label);
        if (isThere) MarkReady(pack);
        else EnsureEventAssetsDownloadedAsync(featureKey).Forget();
        return isThere;
    }

    void MarkReady(EventAssetPack pack)
    {
        if (m_readyLabels.Add(pack.AssetLabel)) Listeners.Notify(EventReady, pack.FeatureKey);
    }
}
