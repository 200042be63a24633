using Engine.Drawing;
using Engine.Maths;
using Engine.UI.Fonts;

namespace Engine.UI.Lettering;

/// <summary>A character, icon or line break with the style from its markup. Lengths are fractions of the font size.</summary>
struct TextElement
{
    public const int LineBreak = '\n';

    public int CodePoint;
    public Sprite? Icon;
    public Glyph Glyph;

    /// <summary>The size that the markup gives it, against that of the text.</summary>
    public float Scale;

    public float Advance;

    /// <summary>How far it stands to the right in the room that its advance leaves.</summary>
    public float Indent;

    public Color? Color;
    public TextGradient? Gradient;
    public bool IsStruck;

    public readonly bool IsSpace => CodePoint is ' ' or '\t' && Icon == null;

    public readonly bool IsVisible => Icon != null || Glyph.IsVisible;

    /// <summary>A line may end behind it.</summary>
    public readonly bool EndsWord => IsSpace || CodePoint is '-' or '\u2013' or '\u2014' or '\u200B';
}
