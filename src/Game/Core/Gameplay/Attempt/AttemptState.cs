namespace Core.Gameplay;

/// <summary>How an attempt at a level stands.</summary>
public enum AttemptState
{
    /// <summary>There is no attempt, or its level is still being built.</summary>
    None,

    /// <summary>The level stands, but the player can't shoot yet.</summary>
    Loading,

    Playing,

    /// <summary>The moves are spent and things still fall.</summary>
    Settling,

    /// <summary>The player is offered more moves.</summary>
    OutOfMoves,

    Won,

    /// <summary>Or left.</summary>
    Lost,
}
