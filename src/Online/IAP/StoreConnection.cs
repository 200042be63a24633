using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.IAP;

/// <summary>
/// Connects to the store, trying again with growing waits until it answers, and then tells it of products that are new.
/// </summary>
sealed class StoreConnection(IStoreListener listener, ProductCatalog catalog, Action productsChanged)
{
    const float InitRetryBaseDelaySeconds = 5;
    const float InitRetryMaxDelaySeconds = 60;
    const int MaxScheduledInitRetries = 8;
    const float InitAnswerTimeoutSeconds = 45;

    /// <summary>An unanswered connection attempt may be replaced once it is this old.</summary>
    const float InitSupersedeAfterSeconds = 10;

    const float ConnectivityRegainedInitDelaySeconds = 2;

    /// <summary>Products added during a pending connection attempt, which doesn't include them.</summary>
    readonly HashSet<string> m_deferredProducts = [];

    readonly HashSet<string> m_fetchingProducts = [];

    bool m_initializing, m_initGaveUp, m_lastReachable;
    int m_initAttempts, m_scheduledInitRetries;
    double m_initStartedAt;
    (double At, string Trigger)? m_retry;
    double? m_nextReachabilityCheck;

    public static bool IsReachable => Platform.Network.Reachability != Reachability.None;

    /// <summary>Null until the store has answered.</summary>
    public IStore? Store { get; private set; }

    public bool IsOpen => Store != null;

    public string State =>
        (IsOpen ? "initialized" : m_initGaveUp ? "gave up"
            : m_initializing ? "initializing" : m_initAttempts > 0 ? "failed" : "not started")
        + $" · attempts {m_initAttempts} · backoff retries {m_scheduledInitRetries}/{MaxScheduledInitRetries}"
        + (m_retry != null ? " · retry pending" : "");

    /// <summary>Real seconds, which keep running while the game is paused.</summary>
    static double Now => Time.SinceStart;

    bool IsAttemptTooYoungToReplace => m_initializing && Now - m_initStartedAt < InitSupersedeAfterSeconds;

    public void Start()
    {
        m_lastReachable = IsReachable;
        Initialize("launch");
    }

    /// <summary>Does nothing if the store is connected, or was asked only a moment ago.</summary>
    public void TryInitialize(string trigger)
    {
        if (IsOpen || m_initGaveUp || m_initAttempts == 0 || IsAttemptTooYoungToReplace) return;
        if (m_initializing) Log.Warning($"[IAP] Replacing unanswered store init attempt {m_initAttempts} ({trigger}).");
        m_initializing = false;
        Initialize(trigger);
    }

    /// <summary>Called every frame while the store isn't connected.</summary>
    public void UpdateTimers()
    {
        if (m_initGaveUp) return;
        if (m_initializing && Now - m_initStartedAt >= InitAnswerTimeoutSeconds)
        {
            Log.Warning(
                $"[IAP] Store init attempt {m_initAttempts} got no answer in {InitAnswerTimeoutSeconds:0}s; treating "
                + "it as failed.");
            m_initializing = false;
            OnInitAttemptFailed();
        }

        if (Now >= m_nextReachabilityCheck) WatchReachabilityWhileDown();
        if (m_retry is not var (at, trigger) || Now < at || IsAttemptTooYoungToReplace) return;
        m_retry = null;
        TryInitialize(trigger);
    }

    /// <summary>Accepts the store's answer whenever it arrives, even after its attempt has timed out.</summary>
    public void OnInitialized()
    {
        (Store, m_initializing, m_retry) = (IAPService.Store, false, null);
        if (m_initAttempts > 1) Log.Message($"[IAP] Store initialized on attempt {m_initAttempts}.");
        string[] addedMeanwhile = [.. m_deferredProducts];
        m_deferredProducts.Clear();
        EnsureProducts(addedMeanwhile);
    }

    public void OnInitializeFailed(InitializationFailureReason reason, string? message)
    {
        if (!m_initializing)
        {
            Log.Warning($"[IAP] Ignoring a store init failure with no attempt in flight: {reason} {message}");
            return;
        }

        m_initializing = false;
        Log.Warning($"[IAP] Initialize failed (attempt {m_initAttempts}): {reason} {message}");
        if (reason == InitializationFailureReason.AppNotKnown) m_initGaveUp = true;
        else OnInitAttemptFailed();
    }

    public StoreProduct? Find(string? productId) => productId != null ? Store?.Find(productId) : null;

    /// <inheritdoc cref="IAPService.EnsureProducts"/>
    public void EnsureProducts(IEnumerable<string>? productIds)
    {
        HashSet<string> missing = [];
        foreach (string id in productIds ?? [])
        {
            if (string.IsNullOrEmpty(id)) continue;
            catalog.AddUnregistered(id);
            if (m_initializing) m_deferredProducts.Add(id);
            else if (IsOpen && Find(id) == null && !m_fetchingProducts.Contains(id)) missing.Add(id);
        }

        if (missing.Count > 0) FetchFromStore(missing);
    }

    public void Confirm(StoreProduct product) => Log.Guard(() => Store?.ConfirmPendingPurchase(product));

    void Initialize(string trigger)
    {
        if (IsOpen || m_initializing || IAPService.Store == null) return;
        (m_retry, m_initializing, m_initStartedAt) = (null, true, Now);
        Log.Message($"[IAP] Initializing store (attempt {++m_initAttempts}, {trigger}).");
        int simulation = Preferences.GetInt(IAPService.DebugInitFailureKey);
        if (simulation == IAPService.DebugInitFailureOff) IAPService.Store.Initialize(listener, catalog.Definitions);
        else SimulateInitFailureAsync(staysSilent: simulation == IAPService.DebugInitFailureSilent).Forget();
    }

    void OnInitAttemptFailed()
    {
        m_lastReachable = IsReachable;
        m_nextReachabilityCheck ??= Now + 1;
        if (m_scheduledInitRetries >= MaxScheduledInitRetries)
        {
            Log.Warning($"[IAP] Store init retry budget ({MaxScheduledInitRetries}) is used up; "
                + "the next attempt waits for app focus, connectivity or a purchase.");
            return;
        }

        float delay = Math.Min(InitRetryMaxDelaySeconds, InitRetryBaseDelaySeconds * (1 << m_scheduledInitRetries));
        Log.Message($"[IAP] Retrying store init in {delay:0}s (retry {++m_scheduledInitRetries}/{MaxScheduledInitRetries}).");
        m_retry = (Now + delay, "scheduled retry");
    }

    void WatchReachabilityWhileDown()
    {
        bool isBack = IsReachable && !m_lastReachable;
        (m_lastReachable, m_nextReachabilityCheck) = (IsReachable, Now + 1);
        if (!isBack) return;
        Log.Message("[IAP] Connectivity regained; retrying store init.");
        m_retry = (Now + ConnectivityRegainedInitDelaySeconds, "connectivity regained");
    }

    async Promise SimulateInitFailureAsync(bool staysSilent)
    {
        int attempt = m_initAttempts;
        Log.Warning(
            $"[IAP] Admin simulation: store init attempt {attempt} {(staysSilent ? "stays silent" : "fails")} (store not called).");
        if (staysSilent) return;
        await Promise.NextFrame();
        if (m_initializing && m_initAttempts == attempt)
            OnInitializeFailed(InitializationFailureReason.PurchasingUnavailable, "simulated by the admin option");
    }

    void FetchFromStore(HashSet<string> ids)
    {
        m_fetchingProducts.UnionWith(ids);
        Log.Message($"[IAP] Fetching {ids.Count} product(s) the shop introduced after store init.");
        try { Store!.FetchAdditionalProducts([.. ids.Select(catalog.Define)], OnAccepted, OnRefused); }
        catch (Exception exception) { OnRefused(exception.GetType().Name, exception.Message); }

        void OnAccepted()
        {
            m_fetchingProducts.ExceptWith(ids);
            Log.Message($"[IAP] Store accepted {ids.Count} additional product(s).");
            productsChanged();
        }

        void OnRefused(string reason, string message)
        {
            m_fetchingProducts.ExceptWith(ids);
            Log.Warning($"[IAP] Fetching additional products failed: {reason} {message}");
        }
    }
}
