namespace Core.Gameplay;

/// <summary>Second names for what a level's controller offers.</summary>
public static class LevelControllerNames
{
    extension(LevelController level)
    {
        /// <inheritdoc cref="LevelInPlay.MovesRemaining"/>
        public int RemainingMoves { get => level.MovesRemaining; set => level.MovesRemaining = value; }
    }
}
