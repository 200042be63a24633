using System.Text.Json.Nodes;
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

    static BackendShop.Pending? ReadLink(JsonObject row)
    {
        if (row.Str("product") is not { Length: > 0 } productId || row.Str("offer") is not { Length: > 0 } offerId) return null;
        return new BackendShop.Pending
        {
            OfferId = offerId,
            StorefrontKey = row.Str("storefront"),
            Step = row.Int("step", -1),
            ResetKey = row.Str("reset") ?? "",
            ProductId = productId,
            ShopVersion = row.Str("version"),
            PurchaseGuid = row.Str("guid"),
            PurchasesBefore = row.Int("purchases"),
            MaxPurchases = row.Int("max"),
            PriceUsdCents = row.Int("price_usd_cents"),
            StartedAtUnix = row.Long("at"),
            Tags = (row["tags"] as JsonArray)?.Select(StoredRows.AsText).OfType<string>().ToList(),
            Rewards = [.. (row["rewards"] as JsonArray ?? []).OfType<JsonObject>().Select(ReadReward)],
        };

        static ShopRewardDto ReadReward(JsonObject reward) =>
            new() { Type = reward.Str("type") ?? "", Id = reward.Str("id") ?? "", Amount = reward.Long("amount") };
    }

    static JsonObject WriteLink(BackendShop.Pending link) => new()
    {
        ["offer"] = link.OfferId,
        ["storefront"] = link.StorefrontKey,
        ["step"] = link.Step,
        ["reset"] = link.ResetKey,
        ["product"] = link.ProductId,
        ["version"] = link.ShopVersion,
        ["guid"] = link.PurchaseGuid,
        ["purchases"] = link.PurchasesBefore,
        ["max"] = link.MaxPurchases,
        ["price_usd_cents"] = link.PriceUsdCents,
        ["at"] = link.StartedAtUnix,
        ["tags"] = new JsonArray([.. (link.Tags ?? []).Select(static tag => (JsonNode)tag)]),
        ["rewards"] = new JsonArray(
            [.. link.Rewards.Select(
                static reward => new JsonObject { ["type"] = reward.Type, ["id"] = reward.Id, ["amount"] = reward.Amount })]),
    };

    List<BackendShop.Pending> Load()
    {
        m_pending ??= StoredRows.Read(PendingKey, "[Shop] Ignoring unreadable purchase links: ", ReadLink);
        m_pending.RemoveAll(static link => StoredRows.IsOlder(link.StartedAtUnix, s_maxAge));
        return m_pending;
    }

    void Save() => StoredRows.Write(PendingKey, m_pending!, WriteLink);
}
