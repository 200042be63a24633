using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>
/// The records that the server has saved, kept for a year. If it is set back to a backup, it may know neither a purchase nor the game
/// that had its goods; then this device still does.
/// </summary>
static class SentRecords
{
    const string Collection = "iap_sent_records";

    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(365);

    static LocalCache<IAPRecord> Cache => new(Collection, s_maxAge);

    public static void Add(List<IAPRecord> records, string player)
    {
        foreach (var record in records)
        {
            // The server knows the proof of the payment, and nobody else needs it any more.
            (record.PlayerId, record.PurchaseToken) = (record.PlayerId ?? player, null);
            Cache.CreateOrUpdate(record.ClientPurchaseId, record);
        }
    }

    public static IEnumerable<IAPRecord> Of(string player) => Cache.GetAll().Where(record => record.PlayerId == player);

    public static void Forget(string player) => Cache.DeleteWhere(record => record.PlayerId == player);
}
