using System.Collections.Immutable;
using System.Text.Json.Nodes;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>Counts purchases until the server does, so that an offer advances or sells out at once.</summary>
sealed class UnconfirmedPurchases
{
    const string UnconfirmedKey = "shop_unconfirmed";

    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(7);

    ImmutableList<UnconfirmedPurchase> m_purchases =
        [.. StoredRows.Read(UnconfirmedKey, "[Shop] Ignoring unreadable unconfirmed purchases: ", Read)];

    /// <summary>Those of the account that is played. Older versions didn't note whose they are.</summary>
    public int Count(string? offerId, string? resetKey) =>
        m_purchases.Count(purchase => purchase.OfferId == offerId && purchase.ResetKey == (resetKey ?? "")
            && (purchase.PlayerId.Length == 0 || purchase.PlayerId == PlayerSaveOwner.Id));

    /// <returns>False if the purchase has been counted before.</returns>
    public bool TryAdd(string clientPurchaseId, string offerId, string? resetKey)
    {
        if (m_purchases.Exists(purchase => purchase.ClientPurchaseId == clientPurchaseId)) return false;
        Save(m_purchases.Add(new(clientPurchaseId, offerId, resetKey ?? "", TimeUtility.UnixSeconds, PlayerSaveOwner.Id)));
        return true;
    }

    /// <returns>Whether any of the records was counted here.</returns>
    public bool Remove(List<IAPRecord> confirmed)
    {
        var rest = m_purchases.RemoveAll(
            purchase => confirmed.Exists(record => record?.ClientPurchaseId == purchase.ClientPurchaseId));
        if (rest.Count == m_purchases.Count) return false;
        Save(rest);
        return true;
    }

    static UnconfirmedPurchase? Read(JsonObject row) =>
        row.Str("id") is { Length: > 0 } id && row.Str("offer") is { Length: > 0 } offerId
        && !StoredRows.IsOlder(row.Long("at"), s_maxAge)
            ? new UnconfirmedPurchase(id, offerId, row.Str("reset") ?? "", row.Long("at"), row.Str("player") ?? "")
            : null;

    void Save(ImmutableList<UnconfirmedPurchase> purchases)
    {
        m_purchases = purchases;
        StoredRows.Write(UnconfirmedKey, [.. purchases], static purchase => new JsonObject
        {
            ["id"] = purchase.ClientPurchaseId,
            ["offer"] = purchase.OfferId,
            ["reset"] = purchase.ResetKey,
            ["at"] = purchase.AtUnix,
            ["player"] = purchase.PlayerId,
        });
    }

    sealed record UnconfirmedPurchase(string ClientPurchaseId, string OfferId, string ResetKey, long AtUnix, string PlayerId);
}
