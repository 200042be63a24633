using System.Diagnostics.CodeAnalysis;
using System.Text.Json.Nodes;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>Remembers which offer a product is being bought for, since the store's delivery names only the product.</summary>
public sealed partial class BackendShop
{
    public const string PendingKey = "shop_pending";

    static readonly TimeSpan s_pendingMaxAge = TimeSpan.FromDays(30);

    List<Pending>? m_pending;

    /// <summary>Records the link from product to offer. Null if the step can't be bought now.</summary>
    public ShopStepDto? BeginPurchase(ShopOfferDto? offer, int stepIndex, string? storefrontKey, string? shopVersion)
    {
        if (offer == null || !Passes(offer.Condition) || IsExpired(offer) || MaxPurchasesReached(offer)) return null;
        if (offer.Steps?.ElementAtOrDefault(stepIndex) is not { Sku.Length: > 0 } step) return null;
        AddLink(offer, stepIndex, storefrontKey ?? StorefrontKey, shopVersion ?? ShopVersion, purchaseGuid: null);
        return step;
    }

    public bool TryPeekPending(string? productId, [NotNullWhen(true)] out Pending? pending)
    {
        pending = LoadPending().Find(link => link.ProductId == productId);
        return pending != null;
    }

    public bool TryTakePending(string? productId, [NotNullWhen(true)] out Pending? pending)
    {
        if (!TryPeekPending(productId, out pending)) return false;
        CancelPurchase(productId);
        return true;
    }

    public void AttachPurchaseGuid(string productId, string purchaseGuid)
    {
        if (!TryPeekPending(productId, out var link)) return;
        link.PurchaseGuid = purchaseGuid;
        SavePending();
    }

    public void CancelPurchase(string? productId)
    {
        if (LoadPending().RemoveAll(link => link.ProductId == productId) > 0) SavePending();
    }

    /// <summary>The product's link, or a new one to the first offer that sells it; visible offers come first.</summary>
    public bool TryLinkRecoveredPurchase(string? productId, [NotNullWhen(true)] out Pending? pending)
    {
        if (TryPeekPending(productId, out pending) || string.IsNullOrEmpty(productId)) return pending != null;
        foreach (var offer in Visible.Concat(Offers))
        {
            int index = offer.Steps?.FindIndex(step => step?.Sku == productId) ?? -1;
            if (index < 0) continue;
            pending = AddLink(offer, index, StorefrontKey, ShopVersion, Guid.NewGuid().ToString("N"));
            return true;
        }

        return false;
    }

    static Pending? ReadLink(JsonObject row)
    {
        if (row.Str("product") is not { Length: > 0 } productId || row.Str("offer") is not { Length: > 0 } offerId) return null;
        return new Pending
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

    static JsonObject WriteLink(Pending link) => new()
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

    Pending AddLink(ShopOfferDto offer, int stepIndex, string? storefrontKey, string? shopVersion, string? purchaseGuid)
    {
        var step = offer.Steps[stepIndex];
        var link = new Pending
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
        LoadPending().RemoveAll(older => older.ProductId == link.ProductId);
        m_pending!.Add(link);
        SavePending();
        return link;
    }

    List<Pending> LoadPending()
    {
        m_pending ??= StoredRows.Read(PendingKey, "[Shop] Ignoring unreadable purchase links: ", ReadLink);
        m_pending.RemoveAll(static link => StoredRows.IsOlder(link.StartedAtUnix, s_pendingMaxAge));
        return m_pending;
    }

    void SavePending() => StoredRows.Write(PendingKey, m_pending!, WriteLink);

    /// <summary>One step of an offer as it was when its purchase began.</summary>
    public sealed class Pending
    {
        public string OfferId { get; set; } = "";

        public string? StorefrontKey { get; set; }

        public int Step { get; set; }

        public string ResetKey { get; set; } = "";

        public string ProductId { get; set; } = "";

        public string? ShopVersion { get; set; }

        public List<string>? Tags { get; set; }

        public List<ShopRewardDto> Rewards { get; set; } = [];

        public int PurchasesBefore { get; set; }

        public int MaxPurchases { get; set; }

        public int PriceUsdCents { get; set; }

        public string? PurchaseGuid { get; set; }

        public long StartedAtUnix { get; set; }
    }
}
