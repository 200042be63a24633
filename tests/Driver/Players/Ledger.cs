using Core.Economy;
using Core.Shop.Data;
using Foundation;

namespace Driver;

/// <summary>Adds up the coins that the game reports as given and taken, by their source, over all lives of a script.</summary>
static class Ledger
{
    const string SourceNote = "coins from ", OpeningNote = "coins before the ledger";

    static long Coins => Variable.GetValue<int>("Int_Coin");

    public static void Connect(Session session) =>
        TalvenAnalytics.AddOnBeforeSendEventListener(session, evt => Enter(session, evt));

    [Topic("ledger", "the coins that each source gave or took", OnRequest = true)]
    public static Dictionary<string, long> BySource(Session session) => session.Progress.Notes
        .Where(note => note.Key.StartsWith(SourceNote))
        .Select(note => (Source: note.Key[SourceNote.Length..], Amount: long.Parse(note.Value)))
        .OrderByDescending(entry => entry.Amount).ToDictionary();

    /// <summary>
    /// The first call records the opening balance; later calls fail if coins changed without a reported transaction.
    /// </summary>
    public static void Balance(Session session)
    {
        long unexplained = Coins - BySource(session).Values.Sum();
        session.Progress.Notes.TryAdd(OpeningNote, unexplained.ToString());
        long missing = long.Parse(session.Progress.Notes[OpeningNote]) - unexplained;
        if (missing != 0) throw session.Failure($"the player has {Coins} coins, but grants and spends add up to {Coins + missing}");
    }

    /// <summary>Something was given or taken, and not for the second time.</summary>
    public static bool IsEntry(AnalyticsEvent evt) =>
        evt is EconomyLedgerAnalyticsEvent && Find(evt, "applied_reason").string_value != ChangeReasons.Duplicate;

    public static long CoinsIn(AnalyticsEvent evt) => (Find(evt, ResourceNames.IncomeKey(GameResourceType.Coin)).int_value ?? 0)
        - (Find(evt, ResourceNames.SpendingKey(GameResourceType.Coin)).int_value ?? 0);

    public static EventParameter Find(AnalyticsEvent evt, string key) =>
        evt.Parameters.FirstOrDefault(parameter => parameter.key == key);

    static void Enter(Session session, AnalyticsEvent evt)
    {
        if (!IsEntry(evt) || CoinsIn(evt) is not (not 0 and var amount)) return;
        string note = SourceNote + (Find(evt, "liveops_name").string_value ?? Find(evt, "source").string_value);
        var notes = session.Progress.Notes;
        notes[note] = (long.Parse(notes.GetValueOrDefault(note, "0")) + amount).ToString();
    }
}
