using Core.UI.Palettes;

namespace Core.UI;

/// <summary>Shows and hides objects by difficulty.</summary>
public sealed class GameObjectVisibilityPaletteApplier : LevelDifficultyVisualModifier<GameObjectVisibilityPalette>
{
    [Authored] List<GameObjectVisibilityPaletteEntry> m_gameObjects = [];

    protected override void Apply(GameObjectVisibilityPalette palette, LevelDifficulty difficulty)
    {
        bool visible = palette.GetConfig(difficulty);
        foreach (var entry in m_gameObjects)
        {
            if (entry.Target != null) entry.Target.SetActive(visible != entry.Inversed);
        }
    }
}

/// <summary>An object that is shown where its palette says so or, if inversed, where it doesn't.</summary>
public sealed class GameObjectVisibilityPaletteEntry
{
    [Authored] public SceneObject? Target { get; set; }

    [Authored] public bool Inversed { get; set; }
}
