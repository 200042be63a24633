namespace Engine.Content;

/// <summary>How values of one type are written in a word or line.</summary>
/// <param name="Expected">What a reader should have written, such as "a number".</param>
/// <param name="Parse">Gives none if the text is something else.</param>
sealed record TextFormat(string Expected, Func<string, object?> Parse);
