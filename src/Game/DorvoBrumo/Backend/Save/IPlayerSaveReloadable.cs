namespace DorvoBrumo.Backend.Save;

/// <summary>A service or a component that keeps state of its own in the synced settings.</summary>
public interface IPlayerSaveReloadable
{
    /// <summary>
    /// Another save has taken the place of this device's: forget what was read and read it anew. The cloud save refuses writes
    /// meanwhile, so repair in memory and save with the next change.
    /// </summary>
    void OnPlayerSaveReset();
}
