using Engine.Maths;
using Engine.Objects;

namespace Engine.UI;

/// <summary>Colours of letters, from the capitals' height to the baseline. They tint the text's own.</summary>
public sealed class TextGradient : DataAsset
{
    [Authored] public Color Top { get; set; } = Color.White;

    [Authored] public Color Bottom { get; set; } = Color.White;
}
