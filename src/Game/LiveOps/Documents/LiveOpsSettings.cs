namespace Core.LiveOps;

/// <summary>Base of a feature's settings: its remote document over its asset over its defaults.</summary>
public abstract class LiveOpsSettings
{
    public LiveOpsConfigSource Source { get; protected init; }

    /// <summary>A round keeps the version that it started with.</summary>
    public int ContentVersion { get; protected init; } = 1;

    /// <summary>What is wrong with the remote document; any problem rejects all of it.</summary>
    public IReadOnlyList<string> RejectionProblems { get; init; } = [];

    public bool WasRemoteRejected => RejectionProblems.Count > 0;
}
