/*
 * Brings up the store connection and repeats failed attempts. TryInitialize applies the guards and
 * Initialize starts an attempt, which ends in OnInitialized, in OnInitializeFailed or in the
 * timeout in UpdateInitTimers. A failure puts the next try into m_retry, which holds one at a
 * time, and UpdateInitTimers starts it when due, so that method has to be called regularly. A
 * return of the network brings the next try forward.
 */
using Core.Economy;
using Engine.Device;

namespace DorvoBrumo.IAP;

/// <summary>Connects to the store, and tries again with growing waits until it answers.</summary>
public sealed partial class IAPService
{
    /// <summary>
    /// Read at the start of each attempt. The value 1 reports a failure one frame later; 2 gives no
    /// answer, so the attempt runs into the 45-second timeout.
    /// </summary>
    public const string DebugInitFailureKey = "admin_iap_init_failure";
    public const int DebugInitFailureOff = 0, DebugInitFailureFail = 1, DebugInitFailureSilent = 2;

    const float InitRetryBaseDelaySeconds = 5;
    const float InitRetryMaxDelaySeconds = 60;
    const int MaxScheduledInitRetries = 8;
    const float InitAnswerTimeoutSeconds = 45;

    /// <summary>An unanswered connection attempt may be replaced once it is this old.</summary>
    const float InitSupersedeAfterSeconds = 10;

    const float ConnectivityRegainedInitDelaySeconds = 2;

    /// <summary>The store, once it has answered.</summary>
    IStore? m_controller;

    bool m_initializing, m_initGaveUp, m_lastReachable;
    /// <summary>
    /// The first counts every started attempt, the second just the waits scheduled after failures,
    /// which are limited to 8.
    /// </summary>
    int m_initAttempts, m_scheduledInitRetries;
    double m_initStartedAt;
    (double At, string Trigger)? m_retry;
    /// <summary>
    /// Null until an attempt has failed. A comparison with null is false, so reachability isn't
    /// watched before then.
    /// </summary>
    double? m_nextReachabilityCheck;

    /// <summary>The store is connected. Hides the base service's property of the same name.</summary>
    public new bool IsInitialized => m_controller != null;

    bool IsAttemptTooYoungToReplace => m_initializing && Now - m_initStartedAt < InitSupersedeAfterSeconds;

    /// <summary>Accepted whenever it arrives, even after its attempt has timed out.</summary>
    void IStoreListener.OnInitialized()
    {
        (m_controller, m_initializing, m_retry) = (Store, false, null);
        if (m_initAttempts > 1) Log.Message($"[IAP] Store initialized on attempt {m_initAttempts}.");
        // The controller is set by now, so EnsureProducts and the Initialized listeners already
        // see a connected store. The list is copied because it is emptied before use.
        string[] addedMeanwhile = [.. m_deferredProducts];
        m_deferredProducts.Clear();
        EnsureProducts(addedMeanwhile);
        ReapplyOwnedRemoveAds();
        Listeners.Notify(Initialized);
        AttachOwnedRemoveAdsEntitlement();
    }

    public void OnInitializeFailed(InitializationFailureReason reason, string? message)
    {
        // An attempt that timed out has already been counted as failed; taking its late answer as
        // well would use up a second retry.
        if (!m_initializing)
        {
            Log.Warning($"[IAP] Ignoring a store init failure with no attempt in flight: {reason} {message}");
            return;
        }

        m_initializing = false;
        Log.Warning($"[IAP] Initialize failed (attempt {m_initAttempts}): {reason} {message}");
        // Giving up stops both UpdateInitTimers and TryInitialize, so neither a timer nor a
        // purchase starts another attempt.
        if (reason == InitializationFailureReason.AppNotKnown) m_initGaveUp = true;
        else OnInitAttemptFailed();
    }

    /// <summary>
    /// Without a Store it returns before counting, so m_initAttempts stays 0 and TryInitialize
    /// keeps doing nothing.
    /// </summary>
    void Initialize(string trigger)
    {
        if (IsInitialized || m_initializing || Store == null) return;
        (m_retry, m_initializing, m_initStartedAt) = (null, true, Now);
        Log.Message($"[IAP] Initializing store (attempt {++m_initAttempts}, {trigger}).");
        int simulation = Preferences.GetInt(DebugInitFailureKey);
        if (simulation == DebugInitFailureOff) Store.Initialize(this, [.. m_catalog.Keys.Select(Define)]);
        else SimulateInitFailureAsync(staysSilent: simulation == DebugInitFailureSilent).Forget();
    }

    void TryInitialize(string trigger)
    {
        if (IsInitialized || m_initGaveUp || m_initAttempts == 0 || IsAttemptTooYoungToReplace) return;
        if (m_initializing) Log.Warning($"[IAP] Replacing unanswered store init attempt {m_initAttempts} ({trigger}).");
        // Initialize returns at once while this flag is set, so replacing an old attempt requires
        // clearing it first.
        m_initializing = false;
        Initialize(trigger);
    }

    void UpdateInitTimers()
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
        // A retry that falls due during a young attempt stays in m_retry. If it is due 4 seconds
        // into the attempt, it waits until the attempt is 10 seconds old.
        if (m_retry is not var (at, trigger) || Now < at || IsAttemptTooYoungToReplace) return;
        m_retry = null;
        TryInitialize(trigger);
    }

    void OnInitAttemptFailed()
    {
        // The baseline for WatchReachabilityWhileDown: if the device is offline now, the next
        // check that finds it online counts as a return.
        m_lastReachable = IsReachable;
        m_nextReachabilityCheck ??= Now + 1;
        if (m_scheduledInitRetries >= MaxScheduledInitRetries)
        {
            Log.Warning($"[IAP] Store init retry budget ({MaxScheduledInitRetries}) is used up; "
                + "the next attempt waits for app focus, connectivity or a purchase.");
            return;
        }

        // The wait doubles from 5 seconds up to the limit: 5, 10, 20, 40, then 60 for the
        // remaining four retries. The counter is raised afterwards, in the log line.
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
        // Replaces a scheduled retry, so a wait of 60 seconds shrinks to 2. It also works after
        // the retry budget is used up.
        m_retry = (Now + ConnectivityRegainedInitDelaySeconds, "connectivity regained");
    }

    async Promise SimulateInitFailureAsync(bool staysSilent)
    {
        // Kept so that, a frame later, the simulated failure can't hit an attempt that has since
        // replaced this one.
        int attempt = m_initAttempts;
        Log.Warning(
            $"[IAP] Admin simulation: store init attempt {attempt} {(staysSilent ? "stays silent" : "fails")} (store not called).");
        if (staysSilent) return;
        await Promise.NextFrame();
        if (m_initializing && m_initAttempts == attempt)
            OnInitializeFailed(InitializationFailureReason.PurchasingUnavailable, "simulated by the admin option");
    }
}
