namespace DorvoBrumo.Backend.Save;

/// <summary>What is to be done once the stamp of the server's save is known.</summary>
public enum PlayerSaveConnectResult
{
    Nothing = 0,
    FlushJournal = 1,
    FlushSent = 2,
    Fetch = 3,
}
