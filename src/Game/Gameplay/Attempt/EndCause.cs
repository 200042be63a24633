using Core.LiveOps;

namespace Core.Gameplay;

/// <summary>What ends an attempt at a level.</summary>
public enum EndCause
{
    Lost = FailCause.Fail,
    GivenUp = FailCause.Quit,

    /// <summary>The program was ended in the middle of the level.</summary>
    Killed = FailCause.AbruptQuit,

    Won,

    /// <summary>
    /// Another save takes the place of this one, a tester leaves, or the graphics card fails. It neither costs nor brings anything.
    /// </summary>
    Dropped,
}
