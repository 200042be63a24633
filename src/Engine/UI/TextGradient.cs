using Engine.Maths;
using Engine.Objects;

namespace Engine.UI;

/// <summary>Colours at the corners of letters, from the capitals' height to the baseline. They tint the text's own.</summary>
public sealed class TextGradient : DataAsset
{
    [Authored] public Color TopLeft { get; set; } = Color.White;

    [Authored] public Color TopRight { get; set; } = Color.White;

    [Authored] public Color BottomLeft { get; set; } = Color.White;

    [Authored] public Color BottomRight { get; set; } = Color.White;

    /// <summary>Both upper corners.</summary>
    [Authored(Shorthand = true)] Color Top { set => TopLeft = TopRight = value; }

    /// <summary>Both lower corners.</summary>
    [Authored(Shorthand = true)] Color Bottom { set => BottomLeft = BottomRight = value; }

    internal Color At(bool isRight, float height) =>
        isRight ? Color.Lerp(BottomRight, TopRight, height) : Color.Lerp(BottomLeft, TopLeft, height);
}
