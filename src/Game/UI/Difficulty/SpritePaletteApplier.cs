/*
 * Looks up one sprite for the difficulty and gives it to each listed image that isn't null.
 */
using Core.UI.Palettes;
using Engine.UI;

namespace Core.UI;

/// <summary>Exchanges the sprites of images by difficulty.</summary>
public sealed class SpritePaletteApplier : LevelDifficultyVisualModifier<SpritePalette>
{
    [Authored] List<Image> m_images = [];

    protected override void Apply(SpritePalette palette, LevelDifficulty difficulty)
    {
        var sprite = palette.GetConfig(difficulty);
        // A null entry or default leaves the images as they are.
        if (sprite == null) return;
        foreach (var image in m_images)
        {
            if (image != null) image.Sprite = sprite;
        }
    }
}
