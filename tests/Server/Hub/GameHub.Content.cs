namespace Server;

/// <summary>What the server holds for all players: settings, news, data and the shop with its purchases.</summary>
sealed partial class GameHub
{
    public Task<CallResult<GetRemoteConfigResponseDto>> GetRemoteConfig(GetRemoteConfigDto dto) => Answer(() =>
        State.RemoteConfig() is var config && config.Version != dto.KnownVersion
            ? config
            : new GetRemoteConfigResponseDto { Version = config.Version, NotModified = true });

    public Task<CallResult<GetNewsFeedResponseDto>> GetNewsFeed(GetNewsFeedDto dto) =>
        Answer(() => new GetNewsFeedResponseDto { Items = [.. State.News] });

    public Task<CallResult<GetBakedDataResponseDto>> GetBakedData(GetBakedDataDto dto) => Answer(() =>
    {
        if (!State.BakedData.TryGetValue(dto.Context ?? "", out string? json))
            return new GetBakedDataResponseDto { Code = BakedDataCodes.NoData };
        return dto.KnownVersion == 1
            ? new() { Code = BakedDataCodes.NotModified, Version = 1 }
            : new() { Code = BakedDataCodes.Data, Version = 1, Json = json };
    });

    public Task<CallResult<ReportAdEcpmResponseDto>> ReportAdEcpm(ReportAdEcpmDto dto) =>
        Answer(() => new ReportAdEcpmResponseDto { Accepted = dto.Ecpm > 0 });

    public Task<CallResult<GetShopResponseDto>> GetShop(GetShopDto dto) => Answer(() => ShopFor(dto.KnownVersion));

    public Task<CallResult<GetIAPRecordsResponseDto>> GetIAPRecords(GetIAPRecordsDto dto) =>
        Answer(() => new GetIAPRecordsResponseDto(Account.Purchases));

    public Task<CallResult<SaveIAPRecordsResponseDto>> SaveIAPRecords(SaveIAPRecordsDto dto) => Answer(() =>
    {
        foreach (var record in dto.Records ?? [])
        {
            if (Account.Purchases.Exists(known => known.ClientPurchaseId == record.ClientPurchaseId)) continue;
            record.Id = State.NewId("purchase");
            Account.Purchases.Add(record);
        }

        return new SaveIAPRecordsResponseDto { Shop = ShopFor(dto.KnownShopVersion) };
    });

    /// <summary>The shop with this player's purchases counted, which gives it a version of its own.</summary>
    GetShopResponseDto ShopFor(string? knownVersion)
    {
        var shop = State.Shop;
        string version = Account.Purchases.Count == 0 ? shop.ShopVersion : $"{shop.ShopVersion}+{Account.Purchases.Count}";
        if (version == knownVersion) return new GetShopResponseDto { ShopVersion = version, NotModified = true };
        foreach (var offer in shop.Offers)
            offer.Purchases = Account.Purchases.Count(each =>
                each.ShopOfferId == offer.OfferId && (each.ShopResetKey ?? "") == offer.ResetKey);
        return new GetShopResponseDto
        {
            ShopVersion = version,
            StorefrontKey = shop.StorefrontKey,
            RefreshAfterEpochSeconds = shop.RefreshAfterEpochSeconds,
            Custom = shop.Custom,
            Offers = shop.Offers,
        };
    }
}
