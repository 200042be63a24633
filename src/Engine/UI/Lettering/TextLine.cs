namespace Engine.UI.Lettering;

/// <summary>A line of a text: its elements, and its lengths as fractions of the font size.</summary>
/// <param name="Width">Without the spaces at its end.</param>
/// <param name="Height">The distance from line to line.</param>
/// <param name="Scale">The scale of its largest characters.</param>
readonly record struct TextLine(int Start, int End, float Width, float Height, float Scale);
