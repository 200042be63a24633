/*
 * Gives each listed label that isn't null the one style found for the difficulty.
 */
using Core.UI.Palettes;
using Engine.UI;

namespace Core.UI;

/// <summary>Swaps the text style of labels by difficulty.</summary>
public sealed class TextFontMaterialApplier : LevelDifficultyVisualModifier<MaterialPalette>
{
    [Authored] List<Text> m_texts = [];

    protected override void Apply(MaterialPalette palette, LevelDifficulty difficulty)
    {
        var style = palette.GetConfig(difficulty);
        // Null, from the matching entry or the default, keeps the style set before.
        if (style == null) return;
        foreach (var text in m_texts)
        {
            if (text != null) text.Style = style;
        }
    }
}
