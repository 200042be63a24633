using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>Compares the server's records with the set of transactions that have been granted on this account.</summary>
public static class IapReplayPlan
{
    public static HashSet<string> Parse(string? text) => [.. (text ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries)];

    public static string Join(IEnumerable<string> ids) => string.Join(',', ids);

    /// <summary>The first record of each transaction that hasn't been applied.</summary>
    public static List<IAPRecord> ToApply(IEnumerable<string> applied, IEnumerable<IAPRecord> records)
    {
        HashSet<string> seen = [.. applied];
        return [.. records.Where(record => !string.IsNullOrEmpty(record?.TransactionId) && seen.Add(record.TransactionId))];
    }

    public static List<string> SeedIds(IEnumerable<IAPRecord> records) =>
        ToApply([], records).ConvertAll(record => record.TransactionId!);
}
