using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>
/// The settings that the server sends. They are kept on the disk and win over all others in <see cref="Config"/>, which is how
/// most of the game reads them. Without a server <see cref="Ready"/> comes late and <see cref="Fetched"/> never: nothing on the
/// way to a level may wait for either.
/// </summary>
public sealed class BackendRemoteConfig
{
    const string RepoFileName = "bm_rc_repo_v2";
    const int RepoOrder = -11;
    const string MetaPrefix = "__bm_";
    const string VersionKey = MetaPrefix + "version";
    const string ExitSourceFetch = "fetch";
    const string ExitSourcePush = "push";
    const double RetrySeconds = 2;
    const string AssignmentsKey = MetaPrefix + "assignments";
    const string ExposedKey = MetaPrefix + "exposed";
    const char Sep = '\u001F';
    const char Row = '\u001E';
    const int MaxLoggedValueLength = 256;

    static TalvenRemoteConfigRepository? s_openRepo;

    readonly Action<string>? m_log;
    readonly TalvenRemoteConfigRepository m_repo;
    Action? m_onReady;
    Action? m_onFetched;

    /// <summary>Counts fetches and pushes; an answer to any but the latest is dropped.</summary>
    int m_refreshGeneration;

    static BackendRemoteConfig() => FreshStart.Add(static () => s_openRepo?.Dispose());

    public BackendRemoteConfig(Action<string>? log = null)
    {
        m_log = log;
        m_repo = s_openRepo = new TalvenRemoteConfigRepository(RepoFileName, RepoOrder);
        Config.AddRepo(m_repo);
        Version = GetString(VersionKey, "");
        Assignments =
            [.. DecodeRows(GetString(AssignmentsKey, "")).Select(row => new ExperimentAssignmentDto(row.Key, row.Value))];
        if (Version.Length == 0) return;
        LogActivation();
        MarkReady();
        SendPendingExposures();
    }

    /// <summary>
    /// The settings are usable: fetched, or no longer waited for. Raised once, or at once for late subscribers.
    /// </summary>
    public event Action Ready
    {
        add
        {
            if (IsReady) value();
            else m_onReady += value;
        }
        remove => m_onReady -= value;
    }

    /// <summary>The server has answered in this run. Raised once, or at once for late subscribers.</summary>
    public event Action Fetched
    {
        add
        {
            if (HasFetched) value();
            else m_onFetched += value;
        }
        remove => m_onFetched -= value;
    }

    /// <summary>Raised whenever settings from the server have taken effect.</summary>
    public event Action? Applied;

    public bool IsReady { get; private set; }

    public bool HasFetched { get; private set; }

    /// <summary>The version of the settings in effect; empty if none ever came.</summary>
    public string Version { get; private set; }

    public DateTime LastFetchUtc { get; private set; }

    /// <summary>The experiments that the player is in. Each variant, and each end, is reported once.</summary>
    public IReadOnlyList<ExperimentAssignmentDto> Assignments { get; private set; }

    public bool IsStale(TimeSpan maxAge) => BackendClock.UtcNow - LastFetchUtc > maxAge;

    public bool HasKey(string key) => !IsReserved(key) && m_repo.KeyExists(key);

    [return: NotNullIfNotNull(nameof(defaultValue))]
    public string? GetString(string key, string? defaultValue) => m_repo.File.ReadString(key) ?? defaultValue;

    public int GetInt(string key, int defaultValue) =>
        int.TryParse(GetString(key, null), CultureInfo.InvariantCulture, out int value) ? value : defaultValue;

    public float GetFloat(string key, float defaultValue) =>
        float.TryParse(GetString(key, null), NumberStyles.Float, CultureInfo.InvariantCulture, out float value)
            ? value
            : defaultValue;

    public void ForceReady(string cause)
    {
        if (IsReady) return;
        m_log?.Invoke($"RemoteConfig: forced ready ({cause}).");
        MarkReady();
    }

    /// <summary>Fetches, and tries once more if that fails. True only if new values have taken effect; never throws.</summary>
    public async Task<bool> RefreshAsync(IGameHubServer hub, Action<string>? log)
    {
        int generation = ++m_refreshGeneration;
        for (int attempt = 0; ; attempt++)
        {
            try
            {
                var result = await hub.GetRemoteConfig(new GetRemoteConfigDto { KnownVersion = Version });
                if (result is not { Success: true, Value1: { } payload }) throw new IOException(result?.Message ?? "no response");
                return generation == m_refreshGeneration && TakeFetched(payload, log);
            }
            catch (Exception e)
            {
                if (attempt == 0 && generation == m_refreshGeneration)
                {
                    log?.Invoke($"RemoteConfig: fetch failed ({e.Message}); retrying once.");
                    await BackendClock.Delay(RetrySeconds);
                    if (generation == m_refreshGeneration) continue;
                }

                log?.Invoke($"RemoteConfig: fetch failed ({e.Message}); serving cached v'{Version}'.");
                MarkReady();
                SendPendingExposures();
                return false;
            }
        }
    }

    public void ApplyPushed(GetRemoteConfigResponseDto? payload, Action<string>? log = null)
    {
        if (payload is not { NotModified: false, Values: not null }) return;
        m_refreshGeneration++;
        LastFetchUtc = BackendClock.UtcNow;
        Apply(payload, ExitSourcePush, log);
    }

    /// <summary>A push without values only announces the current version.</summary>
    /// <returns>False if that has to be fetched.</returns>
    public bool TryTakePushed(GetRemoteConfigResponseDto push, Action<string> log)
    {
        if (!push.NotModified)
        {
            ApplyPushed(push, log);
            return true;
        }

        bool isHeld = push.Version == Version;
        log(isHeld
            ? $"RemoteConfig push: version {push.Version} already held — nothing fetched."
            : $"RemoteConfig push: version {push.Version} differs from {Version} — fetching.");
        return isHeld;
    }

    /// <summary>Sends the exposure events that analytics couldn't accept earlier.</summary>
    public void ReportPendingExposures() => SendPendingExposures();

    static bool IsReserved(string key) => key.StartsWith(MetaPrefix, StringComparison.Ordinal);

    /// <summary>A setting such as "Int_Coin" would hide what the player has, and the next payment would overwrite it.</summary>
    static bool IsProgress(string key)
    {
        if (!PlayerSaveService.HasInstance || !PlayerSaveService.IsSyncedKey(key)) return false;
        Log.Warning($"[RemoteConfig] '{key}' is the player's progress, which no setting replaces — ignored.");
        return true;
    }

    bool TakeFetched(GetRemoteConfigResponseDto payload, Action<string>? log)
    {
        LastFetchUtc = BackendClock.UtcNow;
        if (payload is { NotModified: false, Values: not null })
        {
            Apply(payload, ExitSourceFetch, log);
            return true;
        }

        if (payload.NotModified) log?.Invoke($"RemoteConfig: NotModified at v'{payload.Version}'.");
        MarkReady();
        MarkFetched();
        SendPendingExposures();
        return false;
    }

    void Apply(GetRemoteConfigResponseDto payload, string source, Action<string>? log)
    {
        var before = CurrentValues();
        var after = payload.Values!.Where(pair => pair.Value != null && !IsReserved(pair.Key) && !IsProgress(pair.Key)).ToDictionary();
        Assignments = [.. payload.Assignments?.Where(each => each != null) ?? []];
        Version = payload.Version ?? "";

        var file = m_repo.File;
        foreach (var (key, value) in after) file.WriteString(key, value);
        foreach (string key in before.Keys.Except(after.Keys)) file.DeleteKey(key);
        file.WriteString(VersionKey, Version);
        file.WriteString(AssignmentsKey, EncodeRows(Assignments.Select(each => (each.ExperimentKey, each.VariantName))));
        file.SaveToDisk();

        m_repo.NotifyAllValues();
        MarkReady();
        (log ?? m_log)?.Invoke(DescribeChanges(before, after));
        SendPendingExposures(exitSource: payload.Assignments != null ? source : null);
        MarkFetched();
        Listeners.Notify(Applied);
    }

    Dictionary<string, string> CurrentValues() => m_repo.ReadAll().Where(pair => !IsReserved(pair.Key)).ToDictionary();

    void MarkReady()
    {
        IsReady = true;
        Interlocked.Exchange(ref m_onReady, null)?.Invoke();
    }

    void MarkFetched()
    {
        HasFetched = true;
        try { Interlocked.Exchange(ref m_onFetched, null)?.Invoke(); }
        catch (Exception e) { m_log?.Invoke($"RemoteConfig: Fetched handler threw: {e}"); }
    }

    /// <param name="exitSource">
    /// The source of a full list of assignments that has just arrived; only then are exits detected.
    /// </param>
    void SendPendingExposures(string? exitSource = null)
    {
        if (!AnalyticsManager.IsFullyReady) return;
        string stored = GetString(ExposedKey, "");
        var exposed = new OrderedDictionary<string, string>();
        foreach (var (experiment, variant) in DecodeRows(stored).Where(row => row.Value.Length > 0))
            exposed[experiment] = variant;

        foreach (var (experiment, variant) in exposed.ToList())
        {
            if (exitSource == null || Assignments.Any(each => each.ExperimentKey == experiment)) continue;
            TalvenAnalytics.SendEvent(new ABTestExitAnalyticsEvent(new(experiment, variant), exitSource, isLocal: false));
            exposed.Remove(experiment);
        }

        foreach (var assignment in Assignments)
        {
            if (assignment is not { ExperimentKey: { Length: > 0 } experiment, VariantName: { Length: > 0 } variant }) continue;
            if (exposed.GetValueOrDefault(experiment) == variant) continue;
            TalvenAnalytics.SendEvent(new ABTestInfoAnalyticsEvent(new(experiment, variant), isLocal: false));
            exposed[experiment] = variant;
        }

        string ledger = EncodeRows(exposed.Select(pair => ((string?)pair.Key, (string?)pair.Value)));
        if (ledger == stored) return;
        m_repo.File.WriteString(ExposedKey, ledger);
        m_repo.File.SaveToDisk();
    }

    static string EncodeRows(IEnumerable<(string? Key, string? Value)> rows) =>
        string.Join(Row, rows.Select(row => row.Key + Sep + row.Value));

    static IEnumerable<(string Key, string Value)> DecodeRows(string text) => text.Split(Row)
        .Select(row => row.Split(Sep, 2))
        .Where(parts => parts is [{ Length: > 0 }, _])
        .Select(parts => (parts[0], parts[1]));

    static string ForLog(string value) => value.Length switch
    {
        0 => "\"\"",
        <= MaxLoggedValueLength => value,
        _ => $"{value[..MaxLoggedValueLength]}…(+{value.Length - MaxLoggedValueLength} chars)",
    };

    /// <summary>Lists all settings, so that the log says which were in effect at any moment.</summary>
    void LogActivation()
    {
        var values = CurrentValues();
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
