namespace DorvoBrumo.Backend.Save;

/// <summary>Whether the game has to read its state anew after a save has come from the server.</summary>
public enum PlayerSaveRemoteResult
{
    Ignore = 0,
    Reset = 1,
}
