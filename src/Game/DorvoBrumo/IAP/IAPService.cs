using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Loop;
using Foundation.WorkScheduling;

namespace DorvoBrumo.IAP;

/// <summary>
/// The game's only gateway to the store in which players pay with money. What has been paid is delivered exactly once: the store
/// is told that a transaction is finished only when its goods are on disk.
/// </summary>
public sealed partial class IAPService : Service<IAPService>, IStoreListener
{
    static IAPService() => FreshStart.Add(static () => (Store, ConfigureProducts) = (null, null));

    /// <summary>Raised once while the service is created, for registering products.</summary>
    public static event Action<IAPService>? ConfigureProducts;

    /// <summary>The store has answered for the first time.</summary>
    public event Action? Initialized;

    /// <summary>The store has accepted further products.</summary>
    public event Action? ProductsChanged;

    /// <summary>A purchase has passed the local checks. This and the following events carry the product's id.</summary>
    public event Action<string>? PurchaseStarted;

    /// <summary>Raised before the purchase's callback is called with false.</summary>
    public event Action<string>? PurchaseFailed;

    /// <summary>A purchase that this device started is about to be granted.</summary>
    public event Action<string>? FreshPurchaseProcessing;

    /// <summary>A purchase that this device started has entered the history.</summary>
    public event Action<string>? FreshPurchased;

    /// <summary>Raised at the end of every delivery, also a repeated one that granted nothing.</summary>
    public event Action<string>? Purchased;

    /// <summary>Before <see cref="PurchaseFailed"/>, for failures that the store reports.</summary>
    public event Action<PurchaseFailure>? PurchaseFailedDetailed;

    /// <summary>After the product's rewards have been granted.</summary>
    public event Action<PurchaseDelivery>? Delivered;

    /// <summary>Set by the program before the services start. Without one, every purchase is refused.</summary>
    public static IStore? Store { get; set; }

    static BackendService Backend => BackendService.Instance;

    static BackendShop? Shop => Backend.Shop;

    static PlayerSaveService CloudSave => PlayerSaveService.Instance;

    static bool IsReachable => Platform.Network.Reachability != Reachability.None;

    /// <summary>Real seconds, which keep running while the game is paused.</summary>
    static double Now => Time.SinceStart;

    public override void PrepareSingletonInstance()
    {
        base.PrepareSingletonInstance();
        PersistentJobService.Register<IAPRecordCreationJob>(nameof(IAPRecordCreationJob));
    }

    public override void OnCreate()
    {
        base.OnCreate();
        BackendShop.ShopShownReporter = static (segment, storefront, version, offerIds, count, tags) =>
            TalvenAnalytics.SendEvent(new ShopShownAnalyticsEvent(segment, storefront, version, offerIds, count, tags));
        LoadPurchaseHistory();
        AppLovinMaxService.IapSnapshotProvider = BuildIapSnapshot;
        foreach (string id in RemoveAdsSkuFamily) RegisterProduct(id, consumable: false, GrantRemoveAds, "Remove Ads", 0, null);
        ConfigureProducts?.Invoke(this);
        Backend.Connected += ReconcileWithBackend;
        CloudSave.ResetCompleted += ReconcileWithBackend;
        BackendShop.ProductsNeeded = EnsureProducts;
        EnsureProducts(LoadInFlight().Select(static entry => entry.ProductId));
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        LaunchAsync().Forget();
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!IsInitialized) UpdateInitTimers();
        DrainDeferredWhenDue();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (hasFocus) TryInitialize("app focus");
    }

    static string NewId() => Guid.NewGuid().ToString("N");

    static Promise<bool> WaitRealSeconds(double seconds) => Promise.WaitUntil(Now + seconds, static end => Now >= end);

    async Promise LaunchAsync()
    {
        await Promise.NextFrame();

        // The storefront is restored from its cache in the late creation, so its products are known only now.
        EnsureProducts(Shop?.KnownSkus);
        m_lastReachable = IsReachable;
        Initialize("launch");
    }
}
