namespace DorvoBrumo.Backend.Save;

/// <summary>The player's progress in the cloud. There is no cloud yet.</summary>
public sealed class PlayerSaveService : Service<PlayerSaveService>
{
    /// <summary>A good moment to send what has changed.</summary>
    public void OnLevelEnded() { }

    public void OnApplicationPaused() { }
}
