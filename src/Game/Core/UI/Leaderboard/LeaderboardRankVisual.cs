using Engine.Drawing;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>How a row of a certain rank looks. What is left out, or clear, stays as it is.</summary>
public sealed class LeaderboardRankVisual
{
    [Authored] public Sprite? BgSprite { get; set; }

    [Authored] public TextStyle? FontMaterial { get; set; }

    [Authored] public Color NameColor { get; set; }

    [Authored] public Color ScoreColor { get; set; }
}
