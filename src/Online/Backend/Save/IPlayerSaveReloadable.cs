namespace DorvoBrumo.Backend.Save;

/// <summary>A service or a component that keeps state of its own in the synced settings.</summary>
public interface IPlayerSaveReloadable
{
    /// <summary>
    /// Called after another save has replaced this device's: drop cached state and reload it. The cloud save refuses writes
    /// meanwhile, so repair in memory and save with the next change.
    /// </summary>
    void OnPlayerSaveReset();
}
