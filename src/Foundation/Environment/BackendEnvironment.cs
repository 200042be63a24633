namespace Foundation;

/// <summary>Which of the game's back ends this run talks to.</summary>
public enum BackendEnvironment
{
    Development = 0,
    Production = 1,
    Unknown = 2,
}
