namespace Core.LiveOps;

/// <summary>Logs why a remote document isn't used.</summary>
public static class LiveOpsDocumentLog
{
    public static void Rejected(string logTag, string key, LiveOpsConfigSource fallback, IEnumerable<string> problems) =>
        Log.Warning($"{logTag} {key} rejected, running the {(fallback == LiveOpsConfigSource.Asset ? "asset" : "built-in")} "
            + $"config instead:\n • {string.Join("\n • ", problems)}");
}
