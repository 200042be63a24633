using DorvoBrumo.Backend;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>Holds the records of purchases until the server has saved them.</summary>
public sealed class IAPRecordCreationJob : IPersistentJob
{
    public const string Key = "iap_record_creation";

    public List<IAPRecord>? Records { get; set; } = [];

    public void OnDeserialize() { }

    public bool CanRun() => BackendService.HasInstance && BackendService.Instance.IsPlayerReady;

    public async Promise RunAsync()
    {
        if (Records is not { Count: > 0 })
        {
            Log.Exception(new InvalidOperationException("IAPRecordCreationJob: Records is null or empty."));
            return;
        }

        var result = await BackendService.Instance.SaveIAPRecords(new SaveIAPRecordsDto(Records))
            ?? throw new InvalidOperationException("The server did not answer to the purchase records.");
        result.ThrowIfFailed();
        var saved = Records.Select(record =>
            $"{record.ClientPurchaseId}→{record.ShopOfferId ?? "-"}@{record.ShopStorefrontKey ?? "-"} {record.ProductId}");
        Log.Message($"[IAP] Saved {Records.Count} IAP record(s) to the backend: {string.Join(", ", saved)}");
        if (IAPService.HasInstance) IAPService.Instance.ReconcileAfterUpload();
    }
}
