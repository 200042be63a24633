using Core.UI.Palettes;

namespace Core.UI;

/// <summary>A modifier that takes its look from a palette, and does nothing without one.</summary>
public abstract class LevelDifficultyVisualModifier<T> : LevelDifficultyVisualModifier where T : Palette
{
    [Authored] T? m_palette;

    public sealed override void SetLevelDifficulty(LevelDifficulty difficulty)
    {
        if (m_palette != null) Apply(m_palette, difficulty);
    }

    protected abstract void Apply(T palette, LevelDifficulty difficulty);
}

/// <summary>Restyles a part of a screen when a <see cref="LevelDifficultyUpdater"/> tells it the level's difficulty.</summary>
public abstract class LevelDifficultyVisualModifier : Component
{
    public abstract void SetLevelDifficulty(LevelDifficulty difficulty);
}
