namespace DorvoBrumo.Backend.Save;

/// <summary>A service that keeps state of its own in the saved settings.</summary>
public interface IPlayerSaveReloadable
{
    /// <summary>Another save has taken the place of this device's: forget what was read and read it anew.</summary>
    void OnPlayerSaveReset();
}
