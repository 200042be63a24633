using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>
/// The game's only gateway to the store in which players pay with money. What has been paid is delivered exactly once: the store
/// is told that a transaction is finished only when its goods are on disk.
/// </summary>
public sealed class IAPService : Service<IAPService>, IStoreListener
{
    public const string DebugInitFailureKey = "admin_iap_init_failure";
    public const int DebugInitFailureOff = 0, DebugInitFailureFail = 1, DebugInitFailureSilent = 2;

    public const float StoreCallDelaySeconds = 1.5f;

    /// <summary>
    /// After this timeout a silent store no longer blocks other purchases. Time in the store's dialog doesn't count.
    /// </summary>
    public const float StoreTimeoutSeconds = 45;

    /// <summary>The store's reason while it still holds an earlier purchase of the product.</summary>
    public const string DuplicateTransactionReason = "DuplicateTransaction";

    public const string UnansweredReason = "Unanswered";

    /// <summary>The goods are there, but the disk doesn't take them.</summary>
    public const string UnsavedReason = "save_failed";

    public const string DeferredReason = "Deferred";

    const string NoGrantPath = "no_grant_path", RecordPersistFailed = "record_persist_failed", GrantFailed = "grant_failed";

    /// <summary>How often goods that a full disk hasn't taken are tried again.</summary>
    const float DiskRetrySeconds = 10;

    readonly ProductCatalog m_catalog = new();
    readonly StoreConnection m_connection;
    readonly StoreWatch m_storeWatch;
    readonly Checkout m_checkout;
    readonly PurchaseUploads m_uploads;
    readonly PurchaseGrants m_grants;
    readonly HeldBackDeliveries m_heldBack;
    readonly PurchaseReplay m_replay;
    readonly RemoveAdsProduct m_removeAds;

    /// <summary>Transactions whose goods are there, but not on the disk.</summary>
    readonly HashSet<string> m_waitingForDisk = [];

    /// <summary>True while a purchase's result is being raised to the listeners.</summary>
    bool m_deliveringPurchaseResult;

    public IAPService()
    {
        m_connection = new StoreConnection(this, m_catalog, () => Listeners.Notify(ProductsChanged));
        m_storeWatch = new StoreWatch(m_connection, DeliverIfOwed);
        m_checkout = new Checkout(m_connection, m_storeWatch, GiveUp);
        m_uploads = new PurchaseUploads(m_catalog);
        m_grants = new PurchaseGrants(m_catalog);
        m_heldBack = new HeldBackDeliveries(DeliverHeldBack);
        m_replay = new PurchaseReplay(m_catalog, m_grants, History, DeliverWaiting);
        m_removeAds = new RemoveAdsProduct(m_connection, m_uploads);
    }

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

    public static IReadOnlyList<string> RemoveAdsSkuFamily => RemoveAdsProduct.SkuFamily;

    /// <summary>The one whose payment waits stays on sale: the store refuses that, but would sell another.</summary>
    public static string RemoveAdsProductId => RemoveAdsSkuFamily.FirstOrDefault(InFlightPurchases.IsWaiting)
        ?? ResolveProductId("removeads", RemoveAdsProduct.DefaultId, RemoveAdsSkuFamily);

    /// <summary>The save that a delivery would go into is about to be replaced, or refuses every write.</summary>
    public static bool DeliveryBlocked => Backend.SwitchInProgress || CloudSave.IsLockedForForcedUpdate
        || CloudSave.IsResetPending || (CloudSave.IsSwitchResetPending && Backend.IsConnected);

    public static bool CanReconcile => Backend.IsConnected && IsOneAccount
        && !Backend.SwitchInProgress && !CloudSave.IsResetPending && !CloudSave.IsSwitchResetPending;

    /// <summary>
    /// The connection, the login and this device's progress belong to the same account. While that changes they differ for a moment,
    /// in which a purchase would be reported or paid to the wrong one.
    /// </summary>
    internal static bool IsOneAccount =>
        Backend.Player?.Id is { } player && player == Backend.PlayerId && player == PlayerSaveOwner.Id;

    public PurchaseHistory History { get; } = new();

    /// <summary>The store is connected. Hides the base service's property of the same name.</summary>
    public new bool IsInitialized => m_connection.IsOpen;

    public bool IsPurchaseInFlight => IsWaitingForStore || m_deliveringPurchaseResult;

    /// <summary>A purchase that was started in this run has no outcome yet. The result that is being raised is another one's.</summary>
    public bool IsWaitingForStore => m_checkout.Current != null;

    /// <summary>The failure that is being reported is only a wait: for an approval, for the store, or for room on the disk.</summary>
    public bool IsDeliveringDeferredVerdict => DeferralReason != null;

    public string? DeferralReason { get; private set; }

    /// <summary>Set by the screen that covers the wait for store and disk. There is none before the menu.</summary>
    public bool IsCovered { get; set; }

    /// <summary>Products that were paid for another account, and wait until it is played.</summary>
    public IEnumerable<string> ProductsOfAbsentBuyers =>
        InFlightPurchases.Load().Where(static entry => entry.IsPaid).Select(static entry => entry.ProductId);

    /// <summary>Records of purchases that the server hasn't saved yet.</summary>
    public bool HasPendingUploads => PurchaseUploads.HasPending;

    /// <summary>Runs the ad script, so don't call it every frame.</summary>
    public bool RemoveAdsOwned => AppLovinMaxService.Instance.AdsRemovedPermanently;

    /// <summary>Grants the rewards that a delivery itself lists: those of the storefront, and replays.</summary>
    public Func<PurchaseDelivery, bool>? DynamicRewardGranter
    {
        get => m_grants.DynamicRewardGranter;
        set => m_grants.DynamicRewardGranter = value;
    }

    /// <summary>If it is null or returns false, the ad service is called directly.</summary>
    public Func<PurchaseDelivery, bool>? RemoveAdsGranter
    {
        get => m_removeAds.Granter;
        set => m_removeAds.Granter = value;
    }

    public string DebugInitState => m_connection.State;

    static BackendService Backend => BackendService.Instance;

    static BackendShop? Shop => Backend.Shop;

    static PlayerSaveService CloudSave => PlayerSaveService.Instance;

    string InFlightRejection => $"another purchase is in flight ('{m_checkout.Current?.ProductId}')";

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
        History.Load();
        AppLovinMaxService.IapSnapshotProvider = History.BuildIapSnapshot;
        foreach (string id in RemoveAdsSkuFamily)
            RegisterProduct(id, consumable: false, m_removeAds.Grant, "Remove Ads", 0, null);
        Listeners.Notify(ConfigureProducts, this);
        CloudSave.Owner.AccountCreated += PurchaseReplay.OnAccountCreated;
        Backend.Connected += PurchaseUploads.AssignToOwner;
        Backend.Connected += ReconcileWithBackend;
        CloudSave.ResetCompleted += ReconcileWithBackend;
        CloudSave.RemoteSaveAdopted += ReconcileWithBackend;
        BackendShop.ProductsNeeded = EnsureProducts;
        EnsureProducts(InFlightPurchases.Load().Select(static entry => entry.ProductId));
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        LaunchAsync().Forget();
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!IsInitialized) m_connection.UpdateTimers();
        m_heldBack.DeliverWhenDue(DeltaTime);
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (hasFocus) m_connection.TryInitialize("app focus");
    }

    /// <summary>The id that the settings name for the context, if it is allowed and the store sells it.</summary>
    public static string ResolveProductId(string context, string defaultId, IReadOnlyList<string>? allowedIds)
    {
        string? id = Config.Get($"iap_product_{context}_android", "");
        if (string.IsNullOrWhiteSpace(id)) id = Config.Get($"iap_product_{context}", "");
        id = id?.Trim();
        if (string.IsNullOrEmpty(id) || id == defaultId) return defaultId;
        if (allowedIds?.Contains(id) != true) return Refuse("is not in the compiled allowlist");
        if (!Instance.IsInitialized) return defaultId;
        return Instance.IsProductAvailable(id) ? id : Refuse("unknown or unavailable");

        string Refuse(string problem)
        {
            Log.Warning($"[IAP] Remote product '{id}' (context '{context}') {problem}; using default '{defaultId}'.");
            return defaultId;
        }
    }

    public bool IsProductAvailable(string? productId) => m_connection.Find(productId) is { IsAvailable: true };

    public bool IsOwned(string? productId) => m_connection.Find(productId) is { HasReceipt: true };

    /// <summary>In the player's currency; empty while the store doesn't know the product.</summary>
    public string GetPriceString(string? productId) => m_connection.Find(productId)?.Metadata?.PriceString ?? "";

    /// <summary>In the player's currency; 0 while the store doesn't know the product.</summary>
    public decimal GetPrice(string? productId) => m_connection.Find(productId)?.Metadata?.Price ?? 0;

    /// <summary>A product that is registered after the start reaches the store with <see cref="EnsureProducts"/>.</summary>
    /// <param name="onOwned">Grants the product when the store delivers it.</param>
    public void RegisterProduct(
        string productId, bool consumable, Action<PurchaseDelivery>? onOwned,
        string? productTitle, float priceUSD, List<IAPReward>? rewards) =>
        m_catalog.Register(productId, consumable, onOwned, productTitle, priceUSD, rewards);

    /// <summary>For a product whose contents are decided when it is bought.</summary>
    public void SetRecordRewardsProvider(string? productId, Func<List<IAPReward>?>? provider) => SetGoodsProvider(
        productId, provider == null ? null : () => provider() is { } rewards ? new PurchaseGoods { Shown = rewards } : null);

    /// <summary>For a product that an offer sells. Null means that the offer doesn't sell it just now.</summary>
    public void SetGoodsProvider(string? productId, Func<PurchaseGoods?>? provider) =>
        m_catalog.SetGoodsProvider(productId, provider);

    /// <summary>Makes sure that the store knows the products. Those that weren't registered count as consumables.</summary>
    public void EnsureProducts(IEnumerable<string>? productIds) => m_connection.EnsureProducts(productIds);

    /// <returns>True if the purchase has begun. Else the callback has been answered with false.</returns>
    public bool Buy(string? productId, Action<bool>? onComplete) => Buy(productId, null, onComplete);

    /// <inheritdoc cref="Buy(string, Action{bool})"/>
    public bool Buy(string? productId, PurchaseContext? context, Action<bool>? onComplete) =>
        StartPurchase(productId, onComplete, fromShop: false, context);

    /// <summary>Buys the current step of an offer of the server's storefront.</summary>
    /// <inheritdoc cref="Buy(string, Action{bool})"/>
    public bool BuyShopOffer(ShopOfferDto? offer, Action<bool>? onComplete, string? storefrontKey, string? shopVersion) =>
        BuyShopOffer(offer, null, onComplete, storefrontKey, shopVersion);

    /// <inheritdoc cref="BuyShopOffer(ShopOfferDto, Action{bool}, string, string)"/>
    public bool BuyShopOffer(
        ShopOfferDto? offer, PurchaseContext? context, Action<bool>? onComplete, string? storefrontKey, string? shopVersion)
    {
        string call = $"BuyShopOffer '{offer?.OfferId}'";
        if (Shop is not { } shop) return Reject(call, "no shop", onComplete);
        if (offer == null) return Reject(call, "no offer", onComplete);
        if (IsPurchaseInFlight) return Reject(call, InFlightRejection, onComplete);
        if (shop.BeginPurchase(offer, offer.CurrentStepIndex(), storefrontKey, shopVersion)?.Sku is not { } sku)
            return Reject(call, "no purchasable step/SKU", onComplete);
        if (StartPurchase(sku, onComplete, fromShop: true, context)) return true;
        shop.CancelPurchase(sku);
        return false;
    }

    /// <summary>The store restores owned products by itself when it connects, so no request is needed.</summary>
    public void RestorePurchases(Action<bool>? onComplete)
    {
        if (IsInitialized) m_checkout.Drop();
        onComplete?.Invoke(IsInitialized);
        m_connection.TryInitialize("restore attempt");
    }

    /// <summary>
    /// Compares this save with the server's records of the account. If a comparison is running, another one is queued after it.
    /// </summary>
    public void ReconcileWithBackend() => m_replay.Reconcile();

    public void ReconcileAfterUpload() => m_replay.ReconcileAfterUploadAsync().Forget();

    /// <inheritdoc cref="RemoveAdsProduct.AttachOwnedEntitlement"/>
    public void AttachOwnedRemoveAdsEntitlement() => m_removeAds.AttachOwnedEntitlement();

    public void DebugRetryStoreInit() => m_connection.TryInitialize("admin");

    void IStoreListener.OnInitialized()
    {
        m_connection.OnInitialized();
        m_removeAds.ReapplyOwned();
        Listeners.Notify(Initialized);
        AttachOwnedRemoveAdsEntitlement();
        DeliverWaiting();
    }

    void IStoreListener.OnInitializeFailed(InitializationFailureReason reason, string? message) =>
        m_connection.OnInitializeFailed(reason, message);

    PurchaseProcessingResult IStoreListener.ProcessPurchase(StoreProduct product) => ProcessPurchase(product);

    void IStoreListener.OnPurchaseFailed(StoreProduct? product, string? reason) => OnRefused(product, reason);

    void IStoreListener.OnPurchaseDeferred(StoreProduct product)
    {
        using var wait = BeginWait(DeferredReason);
        OnRefused(product, DeferredReason);
    }

    internal static Promise<bool> WaitRealSeconds(double seconds) =>
        Promise.WaitUntil(Time.SinceStart + seconds, static end => Time.SinceStart >= end);

    async Promise LaunchAsync()
    {
        await Promise.NextFrame();

        // The storefront is restored from its cache in the late creation, so its products are known only now.
        EnsureProducts(Shop?.KnownSkus);
        m_connection.Start();
    }

    bool StartPurchase(string? productId, Action<bool>? onComplete, bool fromShop, PurchaseContext? context)
    {
        string call = $"Buy '{productId}'";
        if (!IsInitialized)
        {
            Reject(call, "store not initialized", onComplete);
            m_connection.TryInitialize("purchase attempt");
            return false;
        }

        if (m_connection.Find(productId) is not { } product) return Reject(call, "unknown product", onComplete);
        if (!product.IsAvailable) return Reject(call, "product not available to purchase", onComplete);
        if (IsPurchaseInFlight) return Reject(call, InFlightRejection, onComplete);

        // A link that an earlier try left behind must not claim a purchase from outside the storefront.
        if (!fromShop) Shop?.CancelPurchase(product.Id);
        context ??= new PurchaseContext();
        string guid = string.IsNullOrEmpty(context.PurchaseGuid) ? Guid.NewGuid().ToString("N") : context.PurchaseGuid;
        Shop?.AttachPurchaseGuid(product.Id, guid);
        var link = InFlightPurchases.LinkOf(product.Id);
        context.Goods ??= m_catalog.GoodsOf(product.Id, link);
        float price = link == null ? m_catalog.Define(product.Id).PriceUsd : m_catalog.PriceOf(product.Id, link);
        var record = InFlightPurchases.Remember(product.Id, guid, context, link, price);
        var purchase = m_checkout.Begin(record, onComplete);

        string details = link != null ? InFlightPurchases.Describe(link) : "(compiled product, no storefront link)";
        Log.Message($"[IAP] Purchase started: product='{product.Id}' guid={guid} {details}");
        TalvenAnalytics.SendEvent(new IAPInitiateAnalyticsEvent(FactsOf(record)));
        Listeners.Notify(PurchaseStarted, product.Id);
        m_checkout.BringToStoreAsync(product, purchase).Forget();
        return true;
    }

    /// <summary>The store may still answer a purchase that it was asked for.</summary>
    void GiveUp(InFlightPurchase purchase, string reason)
    {
        using var wait = reason == UnansweredReason ? BeginWait(reason) : null;
        Fail(purchase, reason);
    }

    /// <summary>Until it is disposed, a failure that is reported is only a wait.</summary>
    Deferral BeginWait(string reason)
    {
        DeferralReason = reason;
        return new Deferral(() => DeferralReason = null);
    }

    /// <summary>The store sells no more of the product until an earlier purchase has arrived. Null if none is on its way.</summary>
    Deferral? BeginWaitForEarlier(string productId)
    {
        m_storeWatch.NoteUnconsumed(productId);
        if (m_connection.Find(productId) is { HasReceipt: true } paid && !WasDelivered(paid.TransactionId))
            return BeginWait(DuplicateTransactionReason);
        return InFlightPurchases.IsWaiting(productId) ? BeginWait(DeferredReason) : null;
    }

    /// <summary>The purchase that the store's report is about, if this device knows it.</summary>
    InFlightPurchase? FindAttempt(StoreProduct product)
    {
        string? guid = product.PurchaseId ?? m_grants.FindRecord(product.TransactionId)?.PurchaseGuid;
        return guid == null ? null : InFlightPurchases.Find(guid) ?? m_checkout.Find(guid)?.Record;
    }

    void OnRefused(StoreProduct? product, string? reason)
    {
        if ((product != null ? FindAttempt(product) : m_checkout.Current?.Record) is { } purchase)
        {
            using var wait = reason == DuplicateTransactionReason ? BeginWaitForEarlier(purchase.ProductId) : null;
            Fail(purchase, reason);
            return;
        }

        Log.Warning($"[IAP] Ignoring stale/spurious purchase failure for '{product?.Id}' (no matching pending attempt).");
        if (product != null && History.HasTransaction(m_connection.Find(product.Id)?.TransactionId))
            m_storeWatch.NoteUnconsumed(product.Id);
    }

    void Fail(InFlightPurchase purchase, string? reason)
    {
        var (id, guid, link) = (purchase.ProductId, purchase.Guid, purchase.Link);
        string details = link != null
            ? $"offer='{link.OfferId}' storefront='{link.StorefrontKey}' step={link.Step} shopVersion={link.ShopVersion}"
            : "(no storefront link)";
        Log.Warning($"[IAP] Purchase failed: product='{id}' reason={reason} {details}");
        if (reason != Checkout.DroppedReason) m_storeWatch.StartReconcile();

        var started = m_checkout.Take(guid);
        m_deliveringPurchaseResult = true;
        try
        {
            // Who was told that the payment waits isn't told again, nor is another player.
            if (started != null || purchase is { FailedAtUnix: 0, IsOfOtherAccount: false }) ReportFailure(purchase, reason);
        }
        finally
        {
            m_deliveringPurchaseResult = false;
            bool mayArrive = reason != DuplicateTransactionReason && (DeferralReason == reason || reason == Checkout.UnknownReason);
            if (mayArrive) InFlightPurchases.MarkFailed(guid, reason);
            else InFlightPurchases.Forget(id, guid);
        }

        started?.Answer(false);
    }

    void ReportFailure(InFlightPurchase purchase, string? reason)
    {
        TalvenAnalytics.SendEvent(new IAPFailAnalyticsEvent(FactsOf(purchase), reason));
        Listeners.Notify(PurchaseFailedDetailed, new PurchaseFailure
        {
            ProductId = purchase.ProductId,
            PurchaseGuid = purchase.Guid,
            Reason = reason,
            OfferType = purchase.OfferType,
            OfferInstanceId = purchase.OfferInstanceId,
            OfferId = purchase.OfferId,
        });
        Listeners.Notify(PurchaseFailed, purchase.ProductId);
    }

    PurchaseProcessingResult ProcessPurchase(StoreProduct product) =>
        m_heldBack.TryHoldBack(product) ? PurchaseProcessingResult.Pending : TryDeliver(product);

    bool DeliverIfOwed(StoreProduct product) =>
        WasDelivered(product.TransactionId) || ProcessPurchase(product) == PurchaseProcessingResult.Complete;

    void DeliverHeldBack(StoreProduct product)
    {
        if (TryDeliver(product) == PurchaseProcessingResult.Complete) m_connection.Confirm(product);
    }

    /// <summary>Also what was paid while another account was played, if its buyer is back.</summary>
    void DeliverWaiting()
    {
        m_heldBack.Deliver();
        if (DeliveryBlocked || CloudSave.IsSwitchResetPending) return;
        foreach (var paid in InFlightPurchases.Load().Where(static entry => entry is { IsPaid: true, IsOfOtherAccount: false }))
        {
            if (m_connection.Find(paid.ProductId) is not { } listed) continue;
            var product = new StoreProduct(listed.Id, listed.Type)
            {
                Metadata = listed.Metadata,
                PurchaseId = paid.Guid,
                Buyer = paid.Buyer,
                TransactionId = paid.TransactionId,
                Receipt = paid.Receipt,
            };
            TryDeliver(product);
        }
    }

    PurchaseProcessingResult TryDeliver(StoreProduct product)
    {
        try { return Deliver(product); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return WasDelivered(product.TransactionId) ? PurchaseProcessingResult.Complete : PurchaseProcessingResult.Pending;
        }
    }

    PurchaseProcessingResult Deliver(StoreProduct product)
    {
        if (m_grants.IsSaving(product.TransactionId)) return PurchaseProcessingResult.Pending;
        var attempt = FindAttempt(product);
        var started = m_checkout.Find(attempt?.Guid);
        var order = new PurchaseOrder(product, WasDelivered(product.TransactionId), attempt, started);
        if (order.IsOfOtherAccount) return KeepForBuyer(order);
        if (order.WasDelivered)
        {
            Finish(order);
            return PurchaseProcessingResult.Complete;
        }

        if (!order.FindGrantPath(m_catalog.HasRewardHandler(order.ProductId))) return LeaveUndeliverablePending(order, NoGrantPath);
        order.Goods ??= m_catalog.GoodsOf(order.ProductId, order.Link);
        bool isRecorded = !order.IsAttributed || QueueServerRecord(order);

        // Where the disk takes no record, the player gets the goods all the same, and the store keeps the transaction until it does.
        if (!isRecorded && order.Record == null) return LeaveUndeliverablePending(order, RecordPersistFailed);
        if (!m_grants.Grant(order)) return LeaveUndeliverablePending(order, GrantFailed);
        FinishWhenSavedAsync(order, isRecorded).Forget();
        return WasDelivered(product.TransactionId) ? PurchaseProcessingResult.Complete : PurchaseProcessingResult.Pending;
    }

    /// <summary>The picture goes on while a slow disk writes, behind the cover of the purchase.</summary>
    async Promise FinishWhenSavedAsync(PurchaseOrder order, bool isRecorded)
    {
        if (isRecorded && await m_grants.SaveAsync(order))
        {
            Finish(order);
            m_connection.Confirm(order.Product);
            return;
        }

        if (!m_waitingForDisk.Add(order.TransactionId ?? "")) return;
        LeaveUndeliverablePending(order, UnsavedReason);
        DeliverWhenDiskHasRoomAsync(order.Product).Forget();
    }

    /// <summary>The store isn't asked for it again, so this works offline, too.</summary>
    async Promise DeliverWhenDiskHasRoomAsync(StoreProduct product)
    {
        do await WaitRealSeconds(DiskRetrySeconds);
        while (GlobalSave.CurrentFile.IsFailing);
        m_waitingForDisk.Remove(product.TransactionId ?? "");
        if (ProcessPurchase(product) == PurchaseProcessingResult.Complete) m_connection.Confirm(product);
    }

    /// <summary>The store may finish it, or else it would sell the product to nobody on this device until the buyer is back.</summary>
    PurchaseProcessingResult KeepForBuyer(PurchaseOrder order)
    {
        string guid = order.PurchaseGuid ?? order.Product.PurchaseId ?? Guid.NewGuid().ToString("N");
        if (!InFlightPurchases.TryKeepPaid(order.Product, guid)) return PurchaseProcessingResult.Pending;
        Log.Message($"[IAP] '{order.ProductId}' tx={order.TransactionId} was paid for another account, and waits for it.");
        return PurchaseProcessingResult.Complete;
    }

    bool QueueServerRecord(PurchaseOrder order)
    {
        Listeners.Notify(FreshPurchaseProcessing, order.ProductId);
        try { m_uploads.Add(order); }
        catch (Exception exception)
        {
            Log.Exception(
                new InvalidOperationException($"[IAP] Failed to create backend IAP record for '{order.ProductId}'.", exception));
            return false;
        }

        var record = order.Record!;
        Log.Message($"[IAP] Purchase completed: product='{order.ProductId}' tx={order.TransactionId} guid={order.PurchaseGuid} "
            + $"{(order.Started != null ? "this session" : "resumed")} offer='{record.ShopOfferId}' "
            + $"storefront='{record.ShopStorefrontKey}' step={record.ShopStep} reset='{record.ShopResetKey}' "
            + $"shopVersion={record.ShopVersion} tags=[{string.Join(',', record.ShopTags ?? [])}] usd={record.USDPrice:0.00} "
            + $"store={record.LocalizedPriceString} {record.ISOCurrencyCode} "
            + $"rewards=[{ProductCatalog.DescribeRewards(record.Rewards)}]");
        return true;
    }

    void Finish(PurchaseOrder order)
    {
        m_checkout.Take(order.PurchaseGuid);
        m_deliveringPurchaseResult = true;
        try
        {
            if (order.IsAttributed && !History.HasTransaction(order.TransactionId))
            {
                History.Add(order.Product);
                Listeners.Notify(FreshPurchased, order.ProductId);
            }

            if (order.Delivery != null)
            {
                order.SendAnalytics(order.Delivery);
                Listeners.Notify(Delivered, order.Delivery);
            }

            Listeners.Notify(Purchased, order.ProductId);
        }
        finally
        {
            m_deliveringPurchaseResult = false;
            if (order.IsAttributed) InFlightPurchases.Forget(order.ProductId, order.PurchaseGuid);
        }

        order.Started?.Answer(true);
    }

    PurchaseProcessingResult LeaveUndeliverablePending(PurchaseOrder order, string reason)
    {
        TalvenAnalytics.SendEvent(new IAPUndeliverableAnalyticsEvent(order.ProductId, order.TransactionId, reason));
        if (reason == UnsavedReason)
            Log.Warning($"[IAP] '{order.ProductId}' tx={order.TransactionId} is granted, but can't be saved yet.");
        else
            Log.Error($"[IAP] '{order.ProductId}' tx={order.TransactionId} can't be delivered ({reason}); "
                + "leaving the store transaction pending for redelivery.");
        InFlightPurchases.MarkFailed(order.PurchaseGuid, reason);
        if (reason == GrantFailed) m_storeWatch.StartReconcile();
        if (m_checkout.Take(order.PurchaseGuid) is not { } started) return PurchaseProcessingResult.Pending;
        using var wait = BeginWait(reason);
        m_deliveringPurchaseResult = true;
        Listeners.Notify(PurchaseFailed, order.ProductId);
        m_deliveringPurchaseResult = false;
        started.Answer(false);
        return PurchaseProcessingResult.Pending;
    }

    /// <summary>The history may know it from the server while its goods still wait for room on the disk.</summary>
    bool WasDelivered(string? transactionId) => !m_grants.IsUnsaved(transactionId)
        && (History.HasTransaction(transactionId) || m_grants.FindRecord(transactionId) is { Delivered: true });

    IapPurchaseFacts FactsOf(InFlightPurchase purchase)
    {
        string? title = m_connection.Find(purchase.ProductId)?.Metadata?.Title;
        return new IapPurchaseFacts(purchase.ProductId, title, purchase.Guid, purchase.Link, purchase.Goods?.All ?? [])
        {
            CampaignSegment = BackendShop.CampaignSegment,
            OfferType = purchase.OfferType,
            OfferInstanceId = purchase.OfferInstanceId,
        };
    }

    static bool Reject(string call, string reason, Action<bool>? onComplete)
    {
        Log.Warning($"[IAP] {call} rejected: {reason}.");
        onComplete?.Invoke(false);
        return false;
    }
}
