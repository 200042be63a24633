using Engine.Maths;
using Engine.UI.Fonts;

namespace Engine.UI.Lettering;

/// <summary>A character or line break with the style from its markup. Lengths are fractions of the font size.</summary>
struct TextElement
{
    public const int LineBreak = '\n';

    public int CodePoint;
    public Glyph Glyph;

    /// <summary>The size that the markup gives it, against that of the text.</summary>
    public float Scale;

    public float Advance;

    /// <summary>How far it stands to the right in the room that its advance leaves.</summary>
    public float Indent;

    public Color? Color;

    public readonly bool IsSpace => CodePoint is ' ' or '\t';

    public readonly bool IsVisible => Glyph.IsVisible;

    /// <summary>A line may end behind it.</summary>
    public readonly bool EndsWord => IsSpace || CodePoint is '-' or '\u2013' or '\u2014' or '\u200B';
}
