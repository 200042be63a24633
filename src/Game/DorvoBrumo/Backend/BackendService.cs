namespace DorvoBrumo.Backend;

/// <summary>The game's way to its server. There is none yet, so nothing ever comes from there.</summary>
public sealed class BackendService : Service<BackendService>
{
    public BackendRemoteConfig? RemoteConfig { get; set; }

    public void OnLevelWon(int completedLevel) { }
}
