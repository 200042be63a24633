namespace Core.UI;

/// <summary>Restyles a part of a screen when a <see cref="LevelDifficultyUpdater"/> tells it the level's difficulty.</summary>
public abstract class LevelDifficultyVisualModifier : Component
{
    public abstract void SetLevelDifficulty(LevelDifficulty difficulty);
}
