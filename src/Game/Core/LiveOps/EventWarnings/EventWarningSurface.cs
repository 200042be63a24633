namespace Core.LiveOps;

/// <summary>The two ways of giving a level up.</summary>
public enum EventWarningSurface
{
    /// <summary>Declining more balls.</summary>
    Lose = 0,

    Quit = 1,
}
