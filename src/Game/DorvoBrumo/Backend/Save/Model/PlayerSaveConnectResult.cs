namespace DorvoBrumo.Backend.Save;

/// <summary>What to do once the timestamp of the server's save is known.</summary>
public enum PlayerSaveConnectResult
{
    Nothing = 0,
    FlushJournal = 1,
    FlushSent = 2,
    Fetch = 3,
}
