namespace Core.Gameplay;

/// <summary>The state of an attempt at a level.</summary>
public enum AttemptState
{
    /// <summary>There is no attempt, or its level is still being built.</summary>
    None,

    /// <summary>The level is built, but the player can't shoot yet.</summary>
    Loading,

    Playing,

    /// <summary>The moves are spent and things still fall.</summary>
    Settling,

    /// <summary>The player is offered more moves.</summary>
    OutOfMoves,

    Won,

    /// <summary>Lost, or given up.</summary>
    Lost,
}
