/*
 * Stores purchase records on the server and keeps Shop in step with the storefront that comes
 * back. SaveIAPRecordsAsync goes through SendAsync and reports just success or failure, while
 * SaveIAPRecords calls the hub directly, sends the known shop version along and applies the answer
 * to Shop. If an accepted answer has no storefront, RefreshShop requests one in the background.
 */
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>Purchases go to the server, and the storefront comes from there.</summary>
public sealed partial class BackendService
{
    public void RefreshShop()
    {
        if (m_hub != null && Shop != null) Fire(Shop.Refresh(m_hub, force: true));
    }

    public async Task<bool> SaveIAPRecordsAsync(List<IAPRecord> records)
    {
        var result = await SendAsync("SaveIAPRecords", hub => hub.SaveIAPRecords(new SaveIAPRecordsDto(records)));
        if (result is not { Success: true }) return false;
        LogInfo($"SaveIAPRecords: stored {records.Count} record(s).");
        return true;
    }

    /// <summary>
    /// Unlike the other calls, this one throws if it doesn't get through, so that its job can retry. Applies the storefront that
    /// comes with the answer.
    /// </summary>
    public async Task<CallResult<SaveIAPRecordsResponseDto>?> SaveIAPRecords(SaveIAPRecordsDto dto)
    {
        if (!IsConnected) throw new InvalidOperationException("Cannot save IAP records while the backend is disconnected.");
        // Written into the caller's dto on each attempt, so a retry with the same dto carries the
        // version known by then. Shop must exist at this point.
        dto.KnownShopVersion = Shop!.KnownShopVersion;
        // Bypasses SendAsync, which would turn a transport exception into null and hide it from
        // the job that retries.
        var result = await m_hub!.SaveIAPRecords(dto);
        var records = dto.Records ?? [];
        var storefront = result?.Value1?.Shop;
        // Comes before the success test, so that a rejected answer that carries data is logged
        // too.
        if (result?.Value1 != null) LogSavedRecords(records, storefront);
        // A rejected or missing envelope leaves Shop untouched and goes back for the caller to
        // judge.
        if (result is not { Success: true }) return result;

        Shop.ApplySaveResponse(records, storefront);
        if (storefront == null) RefreshShop();
        return result;
    }

    void LogSavedRecords(List<IAPRecord> records, GetShopResponseDto? storefront)
    {
        var sent = records.Select(record => $"{record.ClientPurchaseId}→{record.ShopOfferId}@{record.ShopStorefrontKey}");
        string shop = storefront switch
        {
            null => "none",
            { NotModified: true } => $"NotModified v{storefront.ShopVersion}",
            _ => $"full storefront={storefront.StorefrontKey} offers={storefront.Offers?.Count ?? 0} v{storefront.ShopVersion}",
        };
        LogInfo($"[IAP] SaveIAPRecords answered: {records.Count} record(s) [{string.Join(", ", sent)}], shop {shop}");
    }
}
