namespace Engine.Content;

/// <summary>The parser of one type's inline values.</summary>
/// <param name="Expected">For error messages, such as "a number".</param>
/// <param name="Parse">Returns null if the text is invalid.</param>
sealed record TextFormat(string Expected, Func<string, object?> Parse);
