/*
 * Builds the log texts about the remote settings: LogActivation writes out the values and
 * assignments in effect, and DescribeChanges returns the differences between two sets of values.
 * Both shorten values through ForLog and sort the value lines ordinally, so that two logs can be
 * compared line by line.
 */
namespace DorvoBrumo.Backend;

/// <summary>The log says which settings were in effect at any moment.</summary>
public sealed partial class BackendRemoteConfig
{
    const int MaxLoggedValueLength = 256;

    /// <summary>
    /// A value of 300 characters becomes its first 256 and "…(+44 chars)". An empty one is shown as
    /// a pair of quotes, so that the line doesn't look cut off.
    /// </summary>
    static string ForLog(string value) => value.Length switch
    {
        0 => "\"\"",
        <= MaxLoggedValueLength => value,
        _ => $"{value[..MaxLoggedValueLength]}…(+{value.Length - MaxLoggedValueLength} chars)",
    };

    void LogActivation()
    {
        var values = CurrentValues();
        // Without a logger the null-conditional call skips its arguments too, so the text isn't
        // built.
        m_log?.Invoke(string.Join('\n',
        [
            $"RemoteConfig: activated v'{Version}' — {values.Count} value(s), {Assignments.Count} assignment(s)",
            .. values.Keys.Order(StringComparer.Ordinal).Select(key => $"  {key} = {ForLog(values[key])}"),
            .. Assignments.Select(each => $"  [experiment] {each.ExperimentKey} = {each.VariantName}"),
        ]));
    }

    string DescribeChanges(Dictionary<string, string> before, Dictionary<string, string> after)
    {
        string[] added = Lines(after.Keys.Except(before.Keys), key => $"  + {key} = {ForLog(after[key])}");
        string[] removed = Lines(before.Keys.Except(after.Keys), key => $"  - {key} (was {ForLog(before[key])})");
        // Compares the full values, so a change beyond the logged length still counts as modified,
        // even if both shortened texts look alike.
        string[] modified = Lines(
            after.Keys.Intersect(before.Keys).Where(key => before[key] != after[key]),
            key => $"  ~ {key} = {ForLog(before[key])} -> {ForLog(after[key])}");
        string head = $"RemoteConfig: applied v'{Version}' — ";
        if (added.Length + modified.Length + removed.Length == 0)
            return head + $"no value changes ({after.Count} values, {Assignments.Count} assignments).";
        head += $"{added.Length} added, {modified.Length} modified, {removed.Length} removed";
        return string.Join('\n', [head, .. added, .. modified, .. removed]);

        static string[] Lines(IEnumerable<string> keys, Func<string, string> line) =>
            [.. keys.Select(line).Order(StringComparer.Ordinal)];
    }
}
