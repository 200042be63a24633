using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>Grants purchases that the server has a record of but the account's save has never received.</summary>
/// <param name="deliverHeldBack">Called first, so that what waits on this device isn't taken for lost.</param>
sealed class PurchaseReplay(ProductCatalog catalog, PurchaseGrants grants, PurchaseHistory history, Action deliverHeldBack)
{
    /// <summary>
    /// In the cloud save: each record of the server is either in the applied set or still to be granted. An account has it from its
    /// creation; one that is older than the applied set gets it once its records have been entered.
    /// </summary>
    const string SeededKey = "iap_seeded";

    const int ReconcileAttempts = 3;
    const float ReconcileRetrySeconds = 5;
    const float UploadEndTimeoutSeconds = 5;

    bool m_reconciling, m_reconcileAgain, m_waitingForUpload;

    /// <summary>Another device that takes over the server's save will grant what that lacks.</summary>
    public static bool CanSendRecords => PlayerSaveService.Instance.IsOnServer(SeededKey);

    static bool IsSeeded => PlayerSaveService.Instance.Load<string>(SeededKey) != null;

    /// <inheritdoc cref="IAPService.ReconcileWithBackend"/>
    public void Reconcile()
    {
        m_reconcileAgain = true;
        if (!m_reconciling) ReconcileLoopAsync().Forget();
    }

    public static void OnAccountCreated() => Config.Set(SeededKey, "1", ConfigFlags.Synced);

    /// <summary>The job that has uploaded the records exists until a moment after its run.</summary>
    public async Promise ReconcileAfterUploadAsync()
    {
        if (m_waitingForUpload) return;
        m_waitingForUpload = true;
        double end = Time.SinceStart + UploadEndTimeoutSeconds;
        await Promise.WaitUntil(() => !PurchaseUploads.HasPending || Time.SinceStart >= end);
        m_waitingForUpload = false;
        Reconcile();
    }

    async Promise ReconcileLoopAsync()
    {
        m_reconciling = true;
        try
        {
            while (m_reconcileAgain)
            {
                m_reconcileAgain = false;
                for (int attempt = 1;
                    !await ReconcileOnceAsync() && attempt < ReconcileAttempts && IAPService.CanReconcile;
                    attempt++)
                {
                    await IAPService.WaitRealSeconds(ReconcileRetrySeconds);
                }
            }
        }
        finally { m_reconciling = false; }
    }

    /// <returns>False if the server couldn't be read.</returns>
    async Promise<bool> ReconcileOnceAsync()
    {
        deliverHeldBack();
        if (!IAPService.CanReconcile) return true;
        string player = BackendService.Instance.PlayerId;
        var records = await BackendService.Instance.GetIAPRecordsAsync();
        if (!IAPService.CanReconcile || BackendService.Instance.PlayerId != player) return true;
        if (records == null) return false;

        history.Sync(records);
        if (IsSeeded) Replay(records);
        else Seed(records, player);
        return true;
    }

    static void Seed(List<IAPRecord> records, string player)
    {
        // What this device has still to report may also have to be granted still.
        var reporting = PurchaseUploads.PendingTransactions(player);
        PurchaseGrants.MarkApplied(IapReplayPlan.SeedIds(records).Where(id => !reporting.Contains(id)));
        Config.Set(SeededKey, "1", ConfigFlags.Synced);
    }

    void Replay(List<IAPRecord> records)
    {
        var replayed = IapReplayPlan.ToApply(PurchaseGrants.ReadApplied(), records).FindAll(Grant);
        if (replayed.Count == 0) return;
        PurchaseGrants.MarkApplied(IapReplayPlan.SeedIds(replayed));
        Log.Message($"[IAP] Replayed {replayed.Count} purchase(s).");
        TalvenAnalytics.SendEvent(
            new IAPReplayAnalyticsEvent(replayed.Count, string.Join(',', replayed.Select(record => record.ProductId))));
    }

    bool Grant(IAPRecord record)
    {
        try
        {
            var (goods, round) = PurchaseGoods.Of(record);
            var delivery = new PurchaseDelivery
            {
                ProductId = record.ProductId,
                TransactionId = record.TransactionId,
                PurchaseGuid = record.ClientPurchaseId,

                // What a failed grant on this device has paid already isn't paid again.
                GrantId = grants.FindRecord(record.TransactionId)?.GrantId ?? "iap:" + record.TransactionId,
                OfferInstanceId = round,
                Goods = goods.All.Count > 0 || goods.Companions != null ? goods : null,
                Origin = PurchaseOrigin.Redelivery,
            };
            if (goods.All.Count > 0 && grants.DynamicRewardGranter is { } granter)
                return granter(delivery) || Warn($"Replay of '{record.ProductId}' ({record.TransactionId}) granted nothing.");
            if (!catalog.HasRewardHandler(record.ProductId)) return Warn($"No replay reward handler for '{record.ProductId}'.");
            catalog.RunRewardHandler(delivery);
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
