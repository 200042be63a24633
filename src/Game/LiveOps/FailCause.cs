namespace Core.LiveOps;

/// <summary>How a player gave a level up.</summary>
public enum FailCause
{
    Fail = 0,
    Quit = 1,

    /// <summary>The program was ended in the middle of the level.</summary>
    AbruptQuit = 2,
}
