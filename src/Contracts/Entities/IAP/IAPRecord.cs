/*
 * Describes a purchase with its store data, prices, granted rewards and, where it applies, the
 * shop offer behind it. Serializers create it empty and fill the properties, while code can pass
 * the store data to the long constructor and then set the shop fields. MessagePack goes by key
 * number and JSON by name, so both are part of the stored or sent format.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.IAP;

/// <summary>One completed purchase in a store.</summary>
[MessagePackObject]
public sealed class IAPRecord
{
    /// <summary>
    /// The mark makes MessagePack choose this constructor over the long one, whose parameters don't
    /// follow the key numbers.
    /// </summary>
    [SerializationConstructor]
    public IAPRecord() { }

    /// <summary>
    /// Leaves Id and the shop and campaign fields untouched, so they stay null, and ShopStep stays
    /// -1, until the caller sets them. Many neighbouring parameters are strings, so swapped
    /// arguments would still compile.
    /// </summary>
    public IAPRecord(string? playerId, string? analyticsSessionId, string? clientPurchaseId, string? platform, bool isSandbox,
        string? productId, string? productTitle, DateTime purchaseDateUtc, string? transactionId, string? purchaseToken,
        float usdPrice, float localizedPrice, string? localizedPriceString, string? isoCurrencyCode, List<IAPReward>? rewards)
    {
        PlayerId = playerId;
        AnalyticsSessionId = analyticsSessionId;
        ClientPurchaseId = clientPurchaseId;
        Platform = platform;
        IsSandbox = isSandbox;
        ProductId = productId;
        ProductTitle = productTitle;
        PurchaseDateUtc = purchaseDateUtc;
        TransactionId = transactionId;
        PurchaseToken = purchaseToken;
        USDPrice = usdPrice;
        LocalizedPrice = localizedPrice;
        LocalizedPriceString = localizedPriceString;
        ISOCurrencyCode = isoCurrencyCode;
        // Replaces the initial empty list, so passing null leaves Rewards null.
        Rewards = rewards;
    }

    [Key(0), JsonPropertyName("id")] public string? Id { get; set; }

    /// <summary>
    /// Keys 1, 2 and 11 aren't used in this class. Closing the gaps would move later fields to
    /// other slots and make existing data unreadable.
    /// </summary>
    [Key(3), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    /// <summary>
    /// In JSON this is "session_id", shorter than the property's name.
    /// </summary>
    [Key(4), JsonPropertyName("session_id")] public string? AnalyticsSessionId { get; set; }

    [Key(5), JsonPropertyName("client_purchase_id")] public string? ClientPurchaseId { get; set; }

    [Key(6), JsonPropertyName("platform")] public string? Platform { get; set; }

    [Key(7), JsonPropertyName("is_sandbox")] public bool IsSandbox { get; set; }

    [Key(8), JsonPropertyName("product_id")] public string? ProductId { get; set; }

    [Key(9), JsonPropertyName("product_title")] public string? ProductTitle { get; set; }

    /// <summary>
    /// Nothing converts the value, so the caller must supply UTC.
    /// </summary>
    [Key(10), JsonPropertyName("purchase_date")] public DateTime PurchaseDateUtc { get; set; }

    [Key(12), JsonPropertyName("transaction_id")] public string? TransactionId { get; set; }

    [Key(13), JsonPropertyName("purchase_token")] public string? PurchaseToken { get; set; }

    /// <summary>
    /// A float holds about seven significant digits, so compare prices with a tolerance.
    /// LocalizedPrice has the same limit: whole amounts are exact only up to 16,777,216.
    /// </summary>
    [Key(14), JsonPropertyName("usd_price")] public float USDPrice { get; set; }

    [Key(15), JsonPropertyName("localized_price")] public float LocalizedPrice { get; set; }

    [Key(16), JsonPropertyName("localized_price_str")] public string? LocalizedPriceString { get; set; }

    [Key(17), JsonPropertyName("iso_currency_code")] public string? ISOCurrencyCode { get; set; }

    [Key(18), JsonPropertyName("rewards")] public List<IAPReward>? Rewards { get; set; } = [];

    [Key(19), JsonPropertyName("shop_offer_id")] public string? ShopOfferId { get; set; }

    [Key(20), JsonPropertyName("shop_storefront_key")] public string? ShopStorefrontKey { get; set; }

    /// <summary>-1 unless it was bought from the server's storefront.</summary>
    [Key(21), JsonPropertyName("shop_step")] public int ShopStep { get; set; } = -1;

    [Key(22), JsonPropertyName("shop_reset_key")] public string? ShopResetKey { get; set; }

    [Key(23), JsonPropertyName("shop_version")] public string? ShopVersion { get; set; }

    [Key(24), JsonPropertyName("campaign_segment")] public string? CampaignSegment { get; set; }

    /// <summary>
    /// Has no initial list, unlike Rewards, so it is null until set.
    /// </summary>
    [Key(25), JsonPropertyName("shop_tags")] public List<string>? ShopTags { get; set; }
}
