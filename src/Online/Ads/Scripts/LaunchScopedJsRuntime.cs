using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Foundation.JS;
using Jint;

namespace DorvoBrumo.Ads;

/// <summary>
/// One policy script, chosen at each use: an admin's override, else the server's, else the built-in one. A text that has failed
/// is not used again in this run. Main thread only.
/// </summary>
public sealed class LaunchScopedJsRuntime
{
    const int SourceCount = 3;
    const int MaxIdentityLength = 64;

    readonly string m_name;
    readonly string? m_bakedSource;
    readonly Func<string?>? m_overrideSource;
    readonly Func<string?>? m_remoteRefresh;
    readonly string m_contractVariable;
    readonly string[] m_requiredFunctions;
    readonly string? m_identityVariable;
    readonly Action<string>? m_log;
    readonly Action<Exception>? m_logException;
    readonly Func<Jint.Engine, string?>? m_validateAndIdentify;
    readonly HashSet<string> m_brokenSources = [];

    string? m_remoteEnvelopeRaw;
    string? m_remoteSource;
    string? m_activeSource;
    Jint.Engine? m_engine;

    /// <param name="remoteEnvelopeAtLaunch">JSON with the script as its "body".</param>
    /// <param name="validateAndIdentify">Replaces the check of the contract; throws to refuse a script.</param>
    /// <param name="remoteRefresh">Rereads the envelope at each use. If null, the one from the launch is used.</param>
    public LaunchScopedJsRuntime(
        string? name, string? remoteEnvelopeAtLaunch, string? bakedSource, Func<string?>? overrideSource,
        string contractVariable, int contractVersion, string[] requiredFunctions, string? identityVariable = null,
        Action<string>? log = null, Action<Exception>? logException = null,
        Func<Jint.Engine, string?>? validateAndIdentify = null, Func<string?>? remoteRefresh = null)
    {
        ArgumentNullException.ThrowIfNull(contractVariable);
        ArgumentNullException.ThrowIfNull(requiredFunctions);
        (m_name, m_bakedSource, m_overrideSource, m_remoteRefresh) = (name ?? "script", bakedSource, overrideSource, remoteRefresh);
        (m_contractVariable, ContractVersion, m_requiredFunctions) = (contractVariable, contractVersion, requiredFunctions);
        (m_identityVariable, m_validateAndIdentify) = (identityVariable, validateAndIdentify);
        (m_log, m_logException) = (log, logException);
        TakeEnvelope(remoteEnvelopeAtLaunch);
        LogInfo($"remote_snapshot present={!string.IsNullOrEmpty(m_remoteEnvelopeRaw)} {DescribeRemote()} "
            + $"lifetime={(remoteRefresh != null ? "live" : "app_session")}");
    }

    public int ContractVersion { get; }

    /// <summary>"admin_variant", "remote" or "baked"; null while no script is loaded.</summary>
    public string? Origin { get; private set; }

    public string? Identity { get; private set; }

    public string? Fingerprint { get; private set; }

    public bool EnsureLoaded() => GetEngine() != null;

    /// <summary>Null if no source is usable. A script is only run again when the selection has changed.</summary>
    public Jint.Engine? GetEngine()
    {
        RefreshRemote();
        string? overrideSource = ReadOverrideSource();
        for (int i = 0; i < SourceCount && SelectSource(overrideSource) is var (source, origin); i++)
        {
            if (source != m_activeSource && !TryLoad(source, origin)) continue;
            Origin = origin;
            return m_engine;
        }

        InvalidateSelection();
        return null;
    }

    /// <summary>For a script that failed in a call: the next source takes over.</summary>
    public void RetireActive(string? reason)
    {
        if (m_activeSource != null) m_brokenSources.Add(m_activeSource);
        LogInfo($"retired source={Origin ?? "none"} identity={Identity} contract={ContractVersion} fingerprint={Fingerprint} "
            + $"reason={reason ?? "runtime_failure"}");
        InvalidateSelection();
    }

    public void InvalidateSelection() =>
        (m_engine, m_activeSource, Origin, Identity, Fingerprint) = (null, null, null, null, null);

    internal static bool Declares(Jint.Engine engine, string variable, int version) =>
        engine.GetValue(variable) is var value && value.IsNumber() && Math.Truncate(value.AsNumber()) == version;

    internal static void RequireFunctions(Jint.Engine engine, IEnumerable<string> names)
    {
        foreach (string name in names)
        {
            if (engine.GetValue(name) is var value && (value.IsUndefined() || value.IsNull()))
                throw new InvalidDataException($"entry function '{name}' not found");
        }
    }

    internal static string RequireIdentity(Jint.Engine engine, string variable) =>
        engine.GetValue(variable) is var value && value.IsString() && value.AsString() is { Length: <= MaxIdentityLength } identity
            && !string.IsNullOrWhiteSpace(identity)
            ? identity
            : throw new InvalidDataException($"{variable} must be a non-empty string of at most {MaxIdentityLength} characters");

    static string FingerprintOf(string source) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(source)), 0, 8);

    (string Source, string Origin)? SelectSource(string? overrideSource) =>
        IsUsable(overrideSource) ? (overrideSource!, "admin_variant")
        : IsUsable(m_remoteSource) ? (m_remoteSource!, "remote")
        : IsUsable(m_bakedSource) ? (m_bakedSource!, "baked")
        : null;

    bool IsUsable(string? source) => !string.IsNullOrWhiteSpace(source) && !m_brokenSources.Contains(source);

    bool TryLoad(string source, string origin)
    {
        try
        {
            var engine = JS.CreateEngine().Execute(source);
            string? identity = Validate(engine);
            (m_engine, m_activeSource, Identity, Fingerprint) = (engine, source, identity ?? "", FingerprintOf(source));
            LogInfo($"loaded source={origin} identity={Identity} contract={ContractVersion} "
                + $"fingerprint={Fingerprint} chars={source.Length}");
            return true;
        }
        catch (Exception exception)
        {
            m_brokenSources.Add(source);
            InvalidateSelection();
            Report($"{origin} JavaScript failed validation; trying fallback", exception);
            return false;
        }
    }

    string? Validate(Jint.Engine engine)
    {
        if (m_validateAndIdentify != null) return m_validateAndIdentify(engine);
        if (!Declares(engine, m_contractVariable, ContractVersion))
        {
            var declared = engine.GetValue(m_contractVariable);
            throw new InvalidDataException(
                $"script declares {m_contractVariable}='{(declared.IsUndefined() ? "none" : declared.ToString())}', "
                + $"host implements {ContractVersion}");
        }

        RequireFunctions(engine, m_requiredFunctions);
        return m_identityVariable == null ? $"contract_{ContractVersion}" : RequireIdentity(engine, m_identityVariable);
    }

    void RefreshRemote()
    {
        if (m_remoteRefresh == null) return;
        string? envelope;
        try { envelope = m_remoteRefresh(); }
        catch (Exception)
        {
            // The envelope that was read last stays in force.
            return;
        }

        if (envelope == m_remoteEnvelopeRaw) return;
        TakeEnvelope(envelope);
        if (Origin == "remote") InvalidateSelection();
        LogInfo($"remote_updated {DescribeRemote()}");
    }

    void TakeEnvelope(string? envelope)
    {
        (m_remoteEnvelopeRaw, m_remoteSource) = (envelope, null);
        if (string.IsNullOrEmpty(envelope)) return;
        try
        {
            using var json = JsonDocument.Parse(envelope);
            string? body = json.RootElement.TryGetProperty("body", out var member) ? member.GetString() : null;
            m_remoteSource = string.IsNullOrWhiteSpace(body) ? throw new InvalidDataException("body is missing or empty") : body;
        }
        catch (Exception exception)
        {
            Report("""remote envelope is not valid {"body": ...} JSON; using baked source""", exception);
        }
    }

    string? ReadOverrideSource()
    {
        try { return m_overrideSource?.Invoke(); }
        catch (Exception exception)
        {
            Report("QA override lookup failed; using launch remote/baked source", exception);
            return null;
        }
    }

    string DescribeRemote() => $"usable={m_remoteSource != null} chars={m_remoteEnvelopeRaw?.Length ?? 0}";

    void LogInfo(string text) => m_log?.Invoke($"{m_name} {text}");

    void Report(string text, Exception cause) =>
        m_logException?.Invoke(new InvalidOperationException($"[{m_name}] {text}", cause));
}
