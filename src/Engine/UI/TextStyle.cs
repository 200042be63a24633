using Engine.Maths;
using Engine.Objects;
using Engine.UI.Fonts;

namespace Engine.UI;

/// <summary>A text's appearance. Lengths are fractions of the font size, so one style serves all sizes.</summary>
public sealed class TextStyle : DataAsset
{
    [Authored] public Font Font { get; set; } = null!;

    /// <summary>Used for the whole text if <see cref="Font"/> lacks one of its characters.</summary>
    [Authored] public Font? Fallback { get; set; }

    /// <summary>For texts without a size of their own.</summary>
    [Authored] public float Size { get; set; } = 32;

    /// <summary>For texts without a colour of their own.</summary>
    [Authored] public Color Color { get; set; } = Color.White;

    [Authored] public TextGradient? Gradient { get; set; }

    /// <summary>The width of the outline.</summary>
    [Authored] public float Outline { get; set; }

    [Authored] public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>How far the letters and their outline are repeated below, in the outline's colour.</summary>
    [Authored] public float Drop { get; set; }

    internal bool HasRim => Outline > 0 || Drop > 0;
}
