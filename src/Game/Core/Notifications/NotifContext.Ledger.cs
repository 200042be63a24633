using System.Globalization;

namespace Core.Notifications;

/// <summary>The ledger of what was scheduled, against which a day's budget is counted.</summary>
public sealed partial record NotifContext
{
    const string LedgerKey = "notif_ledger";
    const int LedgerDays = 14;

    public readonly record struct LedgerEntry(DateTime FireAt, int Id, string Kind, string? OnceKey = null);

    /// <summary>Damaged entries are skipped.</summary>
    public static List<LedgerEntry> ReadLedger()
    {
        var ledger = new List<LedgerEntry>();
        foreach (string entry in (Config.Get(LedgerKey, "") ?? "").Split(';'))
        {
            if (entry.Split(',') is [var stamp, var id, var kind, .. var rest] && Parse(stamp, MinuteFormat) is { } fireAt
                && int.TryParse(id, CultureInfo.InvariantCulture, out int number))
            {
                ledger.Add(new LedgerEntry(fireAt, number, kind, rest.FirstOrDefault()));
            }
        }

        return ledger;
    }

    public static void WriteLedger(IEnumerable<LedgerEntry> entries) => Config.Set(LedgerKey,
        string.Join(';',
            entries.Select(static entry => $"{Format(entry.FireAt, MinuteFormat)},{entry.Id},{entry.Kind},{entry.OnceKey}")));

    /// <summary>Keeps what has been shown in the last two weeks.</summary>
    /// <param name="removed">The reminders that weren't due yet.</param>
    public static List<LedgerEntry> RefundFutureAndPrune(DateTime now, out List<LedgerEntry> removed)
    {
        var ledger = ReadLedger();
        removed = ledger.FindAll(entry => entry.FireAt > now);
        if (ledger.RemoveAll(entry => entry.FireAt > now || entry.FireAt < now.Date.AddDays(-LedgerDays)) > 0)
            WriteLedger(ledger);
        return ledger;
    }
}
