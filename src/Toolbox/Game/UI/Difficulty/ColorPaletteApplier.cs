/*
 * Looks up a difficulty's colour in the palette and writes it to each image listed.
 */
using Core.UI.Palettes;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Tints images by difficulty. White leaves them as they are.</summary>
public sealed class ColorPaletteApplier : LevelDifficultyVisualModifier<ColorPalette>
{
    [Authored] List<Image> m_images = [];

    protected override void Apply(ColorPalette palette, LevelDifficulty difficulty)
    {
        var color = palette.GetConfig(difficulty);
        // Returns before the loop, so a tint set earlier stays too.
        if (color == Color.White) return;
        foreach (var image in m_images)
        {
            if (image != null) image.Color = color;
        }
    }
}
