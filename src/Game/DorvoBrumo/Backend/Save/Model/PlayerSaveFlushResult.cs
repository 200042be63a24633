namespace DorvoBrumo.Backend.Save;

/// <summary>What the server's answer to an upload means.</summary>
public enum PlayerSaveFlushResult
{
    Acknowledged = 0,

    /// <summary>The server's save is newer and has taken the place of the device's.</summary>
    Reset = 1,

    Failed = 2,
}
