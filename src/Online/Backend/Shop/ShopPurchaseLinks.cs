using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>Remembers which offer each product was last bought for. The purchase's own record takes a copy.</summary>
sealed class ShopPurchaseLinks
{
    const string PendingKey = "shop_pending";

    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(30);

    List<BackendShop.Pending>? m_pending;

    public BackendShop.Pending? Find(string? productId) => Load().Find(link => link.ProductId == productId);

    /// <summary>Replaces the product's older link.</summary>
    public BackendShop.Pending Add(
        ShopOfferDto offer, int stepIndex, string? storefrontKey, string? shopVersion, string? purchaseGuid)
    {
        var step = offer.Steps[stepIndex];
        var link = new BackendShop.Pending
        {
            OfferId = offer.OfferId,
            StorefrontKey = storefrontKey,
            Step = stepIndex,
            ResetKey = offer.ResetKey ?? "",
            ProductId = step.Sku!,
            ShopVersion = shopVersion,
            PurchaseGuid = purchaseGuid,
            PurchasesBefore = offer.Purchases,
            MaxPurchases = offer.MaxPurchases,
            PriceUsdCents = step.PriceUsdCents,
            StartedAtUnix = TimeUtility.UnixSeconds,
            Tags = offer.Tags?.ToList(),
            Rewards = ShopModelExtensions.Rewards(step)
                .ConvertAll(static reward => new ShopRewardDto { Type = reward.Type, Id = reward.Id, Amount = reward.Amount }),
        };
        Load().RemoveAll(older => older.ProductId == link.ProductId);
        m_pending!.Add(link);
        Save();
        return link;
    }

    public void AttachPurchaseGuid(string productId, string purchaseGuid)
    {
        if (Find(productId) is not { } link) return;
        link.PurchaseGuid = purchaseGuid;
        Save();
    }

    public void Remove(string? productId)
    {
        if (Load().RemoveAll(link => link.ProductId == productId) > 0) Save();
    }

    List<BackendShop.Pending> Load()
    {
        m_pending ??= StoredRows.Read<BackendShop.Pending>(PendingKey, "[Shop] Ignoring unreadable purchase links: ");
        m_pending.RemoveAll(static link => StoredRows.IsOlder(link.StartedAtUnix, s_maxAge));
        return m_pending;
    }

    void Save() => StoredRows.Write(PendingKey, m_pending!);
}
