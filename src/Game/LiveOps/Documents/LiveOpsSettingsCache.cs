namespace Core.LiveOps;

/// <summary>Resolves a feature's settings again only when one of its documents has changed, and logs a rejection once.</summary>
/// <param name="resolve">Called with the remote document and the asset's document.</param>
public sealed class LiveOpsSettingsCache<TDoc, TSettings>(LiveOpsDocument<TDoc> document, Func<TDoc?, TDoc?, TSettings> resolve)
    where TDoc : class
    where TSettings : LiveOpsSettings
{
    TDoc? m_evaluatedDoc, m_evaluatedLocal;
    TSettings? m_settings;

    public TSettings Get(TDoc? local)
    {
        var remote = document.Doc;
        if (m_settings != null && ReferenceEquals(remote, m_evaluatedDoc) && ReferenceEquals(local, m_evaluatedLocal))
            return m_settings;

        (m_evaluatedDoc, m_evaluatedLocal, m_settings) = (remote, local, resolve(remote, local));
        if (m_settings.WasRemoteRejected)
            LiveOpsDocumentLog.Rejected(document.LogTag, document.Key, m_settings.Source, m_settings.RejectionProblems);
        return m_settings;
    }
}

/// <summary>Logs why a remote document isn't used.</summary>
public static class LiveOpsDocumentLog
{
    public static void Rejected(string logTag, string key, LiveOpsConfigSource fallback, IEnumerable<string> problems) =>
        Log.Warning($"{logTag} {key} rejected, running the {(fallback == LiveOpsConfigSource.Asset ? "asset" : "built-in")} "
            + $"config instead:\n • {string.Join("\n • ", problems)}");
}
