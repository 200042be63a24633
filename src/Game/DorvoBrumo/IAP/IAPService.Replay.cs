/*
 * Compares the server's purchase records with the applied set in the cloud save and grants what is
 * missing. A request sets a flag and starts one loop, which runs ReconcileOnceAsync until no
 * request is left. The first pass on a save only seeds: it enters the existing records as applied
 * without paying them. Later passes replay the records that aren't in the set, and mark those
 * whose grant succeeded.
 */
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>Grants purchases that the server has a record of but the account's save has never received.</summary>
public sealed partial class IAPService
{
    /// <summary>In the cloud save: set once the records that are older than the applied set have been entered into it.</summary>
    const string SeededKey = "iap_seeded";

    const int ReconcileAttempts = 3;
    const float ReconcileRetrySeconds = 5;
    const float UploadEndTimeoutSeconds = 5;

    bool m_reconciling, m_reconcileAgain, m_waitingForUpload;

    /// <summary>
    /// While connected, this is the exact opposite of DeliveryBlocked; offline it is false.
    /// </summary>
    public static bool CanReconcile =>
        Backend.IsConnected && !Backend.SwitchInProgress && !CloudSave.IsResetPending && !CloudSave.IsSwitchResetPending;

    /// <summary>If a reconcile is running, another one is queued after it.</summary>
    public void ReconcileWithBackend()
    {
        m_reconcileAgain = true;
        if (!m_reconciling) ReconcileLoopAsync().Forget();
    }

    public void ReconcileAfterUpload()
    {
        if (!m_waitingForUpload) ReconcileAfterUploadAsync().Forget();
    }

    /// <summary>The job exists until a moment after its run.</summary>
    async Promise ReconcileAfterUploadAsync()
    {
        // Calls made during the wait share it, and so lead to one reconcile.
        m_waitingForUpload = true;
        double end = Now + UploadEndTimeoutSeconds;
        await Promise.WaitUntil(() => !HasPendingUploads || Now >= end);
        m_waitingForUpload = false;
        ReconcileWithBackend();
    }

    async Promise ReconcileLoopAsync()
    {
        m_reconciling = true;
        try
        {
            while (m_reconcileAgain)
            {
                m_reconcileAgain = false;
                // Retries only when the server couldn't be read: three failed reads with two waits
                // of 5 seconds between them, then the round ends. Requests that arrive meanwhile
                // add one more round, however many they are.
                for (int attempt = 1; !await ReconcileOnceAsync() && attempt < ReconcileAttempts && CanReconcile; attempt++)
                    await WaitRealSeconds(ReconcileRetrySeconds);
            }
        }
        finally { m_reconciling = false; }
    }

    /// <returns>False if the server couldn't be read.</returns>
    async Promise<bool> ReconcileOnceAsync()
    {
        // Held deliveries go first, so that they can enter the applied set before the records are
        // compared with it.
        ProcessDeferred();
        // Seeding must wait for the uploads: a record still in the queue is missing from the
        // server's list, and would later look like a purchase that was never granted. True means
        // that a retry is pointless now.
        if (!CanReconcile || (ReadKey(SeededKey) == null && HasPendingUploads)) return true;
        string player = BackendService.Instance.PlayerId;
        var records = await BackendService.Instance.GetIAPRecordsAsync();
        // The account may have changed during the await, and these records must not be paid into
        // another player's save.
        if (!CanReconcile || BackendService.Instance.PlayerId != player) return true;
        if (records == null) return false;

        SyncPurchaseHistory(records);
        using (GlobalSave.BeginStep())
        {
            // Uploads are checked again because a purchase may have been queued during the await.
            if (ReadKey(SeededKey) != null) Replay(records);
            else if (!HasPendingUploads) Seed(records);
        }

        GlobalSave.SaveToDisk();
        return true;
    }

    static void Seed(List<IAPRecord> records)
    {
        MarkApplied(IapReplayPlan.SeedIds(records));
        Config.Set(SeededKey, "1", ConfigFlags.Synced);
    }

    void Replay(List<IAPRecord> records)
    {
        // FindAll does the paying here: ReplayGrant runs for each record and keeps those that
        // succeeded. The others stay unmarked, so the next reconcile tries them again.
        var replayed = IapReplayPlan.ToApply(ReadApplied(), records).FindAll(ReplayGrant);
        if (replayed.Count == 0) return;
        MarkApplied(IapReplayPlan.SeedIds(replayed));
        Log.Message($"[IAP] Replayed {replayed.Count} purchase(s).");
        TalvenAnalytics.SendEvent(
            new IAPReplayAnalyticsEvent(replayed.Count, string.Join(',', replayed.Select(record => record.ProductId))));
    }

    bool ReplayGrant(IAPRecord record)
    {
        try
        {
            // Without a local grant record the id is built from the transaction, such as "iap:T1"
            // for T1, so repeated replays use the same one.
            var delivery = new PurchaseDelivery
            {
                ProductId = record.ProductId,
                TransactionId = record.TransactionId,
                PurchaseGuid = record.ClientPurchaseId,

                // What a failed grant on this device has paid already isn't paid again.
                GrantId = FindGrantRecord(record.TransactionId)?.GrantId ?? "iap:" + record.TransactionId,
                Rewards = record.Rewards,
                Origin = PurchaseOrigin.Redelivery,
            };
            // Listed rewards go to the dynamic granter alone; if it refuses, the product's handler
            // isn't tried. The handler serves records without rewards, or a game without a
            // granter.
            if (record.Rewards is { Count: > 0 } && DynamicRewardGranter != null)
                return DynamicRewardGranter(delivery)
                    || Warn($"Replay of '{record.ProductId}' ({record.TransactionId}) granted nothing.");
            if (!m_rewardHandlers.TryGetValue(record.ProductId ?? "", out var handler))
                return Warn($"No replay reward handler for '{record.ProductId}'.");
            handler(delivery);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }

        static bool Warn(string problem)
        {
            Log.Warning("[IAP] " + problem);
            return false;
        }
    }
}
