using System.Collections.Immutable;
using System.Text.Json.Nodes;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>Counts purchases until the server does, so that an offer advances or sells out at once.</summary>
public sealed partial class BackendShop
{
    public const string UnconfirmedKey = "shop_unconfirmed";

    static readonly TimeSpan s_unconfirmedMaxAge = TimeSpan.FromDays(7);

    /// <summary>Immutable, so that any thread can count.</summary>
    ImmutableList<UnconfirmedPurchase> m_unconfirmed;

    public int UnconfirmedPurchases(string? offerId, string? resetKey) =>
        m_unconfirmed.Count(purchase => purchase.OfferId == offerId && purchase.ResetKey == (resetKey ?? ""));

    public void NoteUnconfirmedPurchase(string? clientPurchaseId, string? offerId, string? resetKey)
    {
        if (string.IsNullOrEmpty(clientPurchaseId) || string.IsNullOrEmpty(offerId)) return;
        OnMain(() =>
        {
            if (m_unconfirmed.Exists(purchase => purchase.ClientPurchaseId == clientPurchaseId)) return;
            SaveUnconfirmed(m_unconfirmed.Add(new(clientPurchaseId, offerId, resetKey ?? "", TimeUtility.UnixSeconds)));
            RebuildView();
            Changed?.Invoke();
        });
    }

    /// <summary>The server has saved the records, and may have sent the storefront that counts them.</summary>
    public void ApplySaveResponse(List<IAPRecord> records, GetShopResponseDto? shop) => OnMain(() =>
    {
        m_generation++;
        var rest = m_unconfirmed.RemoveAll(
            purchase => records.Exists(record => record?.ClientPurchaseId == purchase.ClientPurchaseId));
        bool isConfirmed = rest.Count < m_unconfirmed.Count;
        if (isConfirmed) SaveUnconfirmed(rest);
        if (shop != null) ApplyOnMain(shop);
        if (!isConfirmed || shop is { NotModified: false }) return;
        RebuildView();
        Changed?.Invoke();
    });

    static ImmutableList<UnconfirmedPurchase> LoadUnconfirmed() =>
        [.. StoredRows.Read(UnconfirmedKey, "[Shop] Ignoring unreadable unconfirmed purchases: ", ReadUnconfirmed)];

    static UnconfirmedPurchase? ReadUnconfirmed(JsonObject row) =>
        row.Str("id") is { Length: > 0 } id && row.Str("offer") is { Length: > 0 } offerId
        && !StoredRows.IsOlder(row.Long("at"), s_unconfirmedMaxAge)
            ? new UnconfirmedPurchase(id, offerId, row.Str("reset") ?? "", row.Long("at"))
            : null;

    void SaveUnconfirmed(ImmutableList<UnconfirmedPurchase> purchases)
    {
        m_unconfirmed = purchases;
        StoredRows.Write(UnconfirmedKey, [.. purchases], static purchase => new JsonObject
        {
            ["id"] = purchase.ClientPurchaseId,
            ["offer"] = purchase.OfferId,
            ["reset"] = purchase.ResetKey,
            ["at"] = purchase.AtUnix,
        });
    }

    sealed record UnconfirmedPurchase(string ClientPurchaseId, string OfferId, string ResetKey, long AtUnix);
}
