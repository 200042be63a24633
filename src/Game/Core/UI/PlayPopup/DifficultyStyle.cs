using Engine.Drawing;
using Engine.UI;

namespace Core.UI;

/// <summary>What a <see cref="PlayButtonDifficultyStyle"/> looks like before a level of one difficulty.</summary>
public sealed class DifficultyStyle
{
    [Authored] public LevelDifficulty Difficulty { get; set; }

    [Authored] public Sprite ButtonInnerSprite { get; set; } = null!;

    [Authored] public Sprite? PressedSprite { get; set; }

    [Authored] public TextStyle? TextMaterial { get; set; }

    [Authored] public bool ShowDifficultyLabel { get; set; }

    [Authored] public TextStyle? DifficultyLabelMaterial { get; set; }
}
