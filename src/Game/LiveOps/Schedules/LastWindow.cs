using System.Globalization;

namespace Core.LiveOps;

/// <summary>The last scheduled window that a feature is done with. Neither that nor an earlier one is joined again.</summary>
/// <param name="idKey">The setting that holds the id of its event.</param>
/// <param name="idPrefix">What stands before the start in that id.</param>
public sealed class LastWindow(string idKey, string idPrefix)
{
    const string StartKeyPrefix = "last_window_";

    readonly string m_startKey = StartKeyPrefix + idKey;

    public IEnumerable<string> SyncedKeys => [idKey, m_startKey];

    public string Id => Config.Get(idKey, "") ?? "";

    /// <summary>Older versions saved only the id.</summary>
    long StartMs => Config.Get(m_startKey, 0L) is > 0 and var startMs ? startMs
        : Id.StartsWith(idPrefix, StringComparison.Ordinal)
            && long.TryParse(Id.AsSpan(idPrefix.Length), CultureInfo.InvariantCulture, out long parsed) ? parsed : 0;

    public void Set(string id, long startMs)
    {
        Config.Set(idKey, id, ConfigFlags.Synced);
        Config.Set(m_startKey, startMs, ConfigFlags.Synced);
    }

    public void Forget() => Set("", 0);

    public bool Covers(in ProgressOfferWindow window) => !window.IsAfter(StartMs);
}
