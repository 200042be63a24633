using Engine.Assets;

namespace Core.UI;

/// <summary>
/// The word filter for names: a case-sensitive substring match against a lower-case list. The server checks names too.
/// </summary>
public static class ProfanityChecker
{
    const string WordsFile = "features/profile/profanity-words.txt";

    static string[]? s_words;

    public static IReadOnlyList<string> ProfanityWords =>
        s_words ??= ContentFiles.ReadText(WordsFile).Split([' ', '\r', '\n'], StringSplitOptions.RemoveEmptyEntries);

    public static bool IsMatch(string userName) => ProfanityWords.Any(word => userName.Contains(word, StringComparison.Ordinal));
}
