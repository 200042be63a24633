namespace Core.LiveOps;

/// <summary>When the game is opened, all results are tried first and then all starts.</summary>
public enum InitialShowStage
{
    Result,
    Start,
}
