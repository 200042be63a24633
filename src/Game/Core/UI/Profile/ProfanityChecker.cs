using Engine.Assets;

namespace Core.UI;

/// <summary>
/// The word filter for names. A listed word counts anywhere in a name, but only in small letters; the server has the last word.
/// </summary>
public static class ProfanityChecker
{
    const string WordsFile = "features/profile/profanity-words.txt";

    static string[]? s_words;

    public static IReadOnlyList<string> ProfanityWords =>
        s_words ??= ContentFiles.ReadText(WordsFile).Split([' ', '\r', '\n'], StringSplitOptions.RemoveEmptyEntries);

    public static bool IsMatch(string userName) => ProfanityWords.Any(word => userName.Contains(word, StringComparison.Ordinal));
}
