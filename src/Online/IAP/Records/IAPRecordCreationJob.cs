using DorvoBrumo.Backend;
using Foundation.WorkScheduling;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>
/// Holds the records of an account's purchases until the server has saved them. Each account has a job of its own, which waits
/// while another one is played: a record that reached the wrong account would be paid there again.
/// </summary>
public sealed class IAPRecordCreationJob : IPersistentJob
{
    public const string Key = "iap_record_creation";

    public List<IAPRecord>? Records { get; set; } = [];

    public void OnDeserialize() { }

    /// <summary>Without a player: for purchases that were made before the first sign-in.</summary>
    public static string KeyOf(string? playerId) => string.IsNullOrEmpty(playerId) ? Key : $"{Key}:{playerId}";

    public bool CanRun() => BackendService.Instance.IsPlayerReady && IAPService.IsOneAccount && PurchaseReplay.CanSendRecords
        && Records?.Exists(static record => !IsOwn(record)) != true;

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
        IAPService.Instance.ReconcileAfterUpload();
    }

    static bool IsOwn(IAPRecord record) =>
        string.IsNullOrEmpty(record.PlayerId) || record.PlayerId == BackendService.Instance.Player!.Id;
}
