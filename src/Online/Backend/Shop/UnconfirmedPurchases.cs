using System.Text.Json.Serialization;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>Counts purchases until the server does, so that an offer advances or sells out at once.</summary>
sealed class UnconfirmedPurchases
{
    const string UnconfirmedKey = "shop_unconfirmed";

    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(7);

    readonly List<UnconfirmedPurchase> m_purchases =
        StoredRows.Read<UnconfirmedPurchase>(UnconfirmedKey, "[Shop] Ignoring unreadable unconfirmed purchases: ")
            .FindAll(static purchase => !StoredRows.IsOlder(purchase.AtUnix, s_maxAge));

    /// <summary>Those of the account that is played, and those from before the first sign-in.</summary>
    public int Count(string? offerId, string? resetKey) =>
        m_purchases.Count(purchase => purchase.OfferId == offerId && purchase.ResetKey == (resetKey ?? "")
            && (string.IsNullOrEmpty(purchase.PlayerId) || purchase.PlayerId == PlayerSaveOwner.Id));

    /// <returns>False if the purchase has been counted before.</returns>
    public bool TryAdd(string clientPurchaseId, string offerId, string? resetKey)
    {
        if (m_purchases.Exists(purchase => purchase.ClientPurchaseId == clientPurchaseId)) return false;
        m_purchases.Add(new(clientPurchaseId, offerId, resetKey ?? "", TimeUtility.UnixSeconds, PlayerSaveOwner.Id));
        StoredRows.Write(UnconfirmedKey, m_purchases);
        return true;
    }

    /// <returns>Whether any of the records was counted here.</returns>
    public bool Remove(List<IAPRecord> confirmed)
    {
        int count = m_purchases.RemoveAll(
            purchase => confirmed.Exists(record => record.ClientPurchaseId == purchase.ClientPurchaseId));
        if (count > 0) StoredRows.Write(UnconfirmedKey, m_purchases);
        return count > 0;
    }

    sealed record UnconfirmedPurchase(
        [property: JsonPropertyName("id")] string ClientPurchaseId,
        [property: JsonPropertyName("offer")] string OfferId,
        [property: JsonPropertyName("reset")] string ResetKey,
        [property: JsonPropertyName("at")] long AtUnix,
        [property: JsonPropertyName("player")] string? PlayerId);
}
