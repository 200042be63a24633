/*
 * Reports experiment exposures and exits to analytics and keeps a ledger of what was reported in
 * the repository's file. SendPendingExposures decodes the ledger, sends exits for experiments gone
 * from Assignments, sends exposures for new or changed variants, and stores the ledger if it
 * differs. ReportPendingExposures runs the same pass without an exit source, so it sends no exits.
 */
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>The experiments that the player is in. Each variant, and each end, is reported once.</summary>
public sealed partial class BackendRemoteConfig
{
    const string AssignmentsKey = MetaPrefix + "assignments";
    const string ExposedKey = MetaPrefix + "exposed";
    /// <summary>
    /// Sep parts an experiment from its variant, Row parts the pairs. EncodeRows doesn't escape
    /// them, so neither may occur in an experiment's key.
    /// </summary>
    const char Sep = '\u001F';
    const char Row = '\u001E';

    public IReadOnlyList<ExperimentAssignmentDto> Assignments { get; private set; }

    /// <summary>Sends the exposure events that analytics couldn't accept earlier.</summary>
    public void ReportPendingExposures() => SendPendingExposures();

    /// <param name="exitSource">
    /// The source of a full list of assignments that has just arrived; only then are exits detected.
    /// </param>
    void SendPendingExposures(string? exitSource = null)
    {
        // Leaves the ledger untouched, so whatever is due now is found again by a later call.
        if (!AnalyticsManager.IsFullyReady) return;
        string stored = GetString(ExposedKey, "");
        var exposed = new OrderedDictionary<string, string>();
        foreach (var (experiment, variant) in DecodeRows(stored).Where(row => row.Value.Length > 0))
            exposed[experiment] = variant;

        // Loops over a copy, because entries are removed from the dictionary on the way.
        foreach (var (experiment, variant) in exposed.ToList())
        {
            if (exitSource == null || Assignments.Any(each => each.ExperimentKey == experiment)) continue;
            TalvenAnalytics.SendEvent(new ABTestExitAnalyticsEvent(new(experiment, variant), exitSource, isLocal: false));
            exposed.Remove(experiment);
        }

        foreach (var assignment in Assignments)
        {
            if (assignment is not { ExperimentKey: { Length: > 0 } experiment, VariantName: { Length: > 0 } variant }) continue;
            // The ledger holds one variant per experiment. If it says A and the assignment says B,
            // B is reported and takes A's place.
            if (exposed.GetValueOrDefault(experiment) == variant) continue;
            TalvenAnalytics.SendEvent(new ABTestInfoAnalyticsEvent(new(experiment, variant), isLocal: false));
            exposed[experiment] = variant;
        }

        string ledger = EncodeRows(exposed.Select(pair => ((string?)pair.Key, (string?)pair.Value)));
        // The ordered dictionary keeps the stored order of rows, so an unchanged ledger encodes to
        // the same text and the disk is spared.
        if (ledger == stored) return;
        m_repo.File.WriteString(ExposedKey, ledger);
        m_repo.File.SaveToDisk();
    }

    static string EncodeRows(IEnumerable<(string? Key, string? Value)> rows) =>
        string.Join(Row, rows.Select(row => row.Key + Sep + row.Value));

    /// <summary>
    /// Splits a row at its first Sep only, so a further one stays in the value. Rows without a Sep
    /// or with an empty key are dropped.
    /// </summary>
    static IEnumerable<(string Key, string Value)> DecodeRows(string text) => text.Split(Row)
        .Select(row => row.Split(Sep, 2))
        .Where(parts => parts is [{ Length: > 0 }, _])
        .Select(parts => (parts[0], parts[1]));
}
