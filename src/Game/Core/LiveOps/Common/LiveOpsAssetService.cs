namespace Core.LiveOps;

/// <summary>Knows whether the screens of an event are on this device.</summary>
public sealed class LiveOpsAssetService : Service<LiveOpsAssetService>
{
    /// <summary>All of them ship with the game.</summary>
    public bool IsEventReady(string featureKey) => true;
}
