namespace Engine.UI.Lettering;

/// <summary>A line of a text: its elements, and its lengths as shares of the text's size.</summary>
/// <param name="Width">Without the spaces at its end.</param>
/// <param name="Height">The room from line to line.</param>
/// <param name="Scale">The largest letters on it.</param>
readonly record struct TextLine(int Start, int End, float Width, float Height, float Scale);
