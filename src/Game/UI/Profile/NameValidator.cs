using System.Text.RegularExpressions;
using Core.Texts;
using Engine.Content;

namespace Core.UI;

/// <summary>Checks a player's name before it is saved or sent. The first rule that it breaks is reported.</summary>
public static partial class NameValidator
{
    [GeneratedRegex("[^a-zA-Z0-9 ]")]
    private static partial Regex SpecialCharacterRegex { get; }

    public static ValidationResult Validate(string? userName, ValidationSettings settings)
    {
        string? fault = FindFault(userName, settings);
        return new ValidationResult(fault == null, fault ?? "");
    }

    public static bool IsLengthLessThan(string userName, int length, bool ignoreSpace) =>
        userName.Length - (ignoreSpace ? userName.AsSpan().Count(' ') : 0) < length;

    static string? FindFault(string? name, ValidationSettings settings)
    {
        if (string.IsNullOrEmpty(name)) return Loc.Get("validation.name_empty");
        if (IsLengthLessThan(name, settings.MinLength, settings.IgnoreSpace))
            return Loc.Get("validation.name_too_short", ("min", settings.MinLength));
        if (!IsLengthLessThan(name, settings.MaxLength + 1, settings.IgnoreSpace))
            return Loc.Get("validation.name_too_long", ("max", settings.MaxLength));
        if (!settings.CanContainSpecialCharacters && SpecialCharacterRegex.IsMatch(name))
            return Loc.Get("validation.name_special_chars");
        return ProfanityChecker.IsMatch(name) ? Loc.Get("validation.name_invalid") : null;
    }
}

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

/// <summary>Whether a name is allowed.</summary>
/// <param name="Message">Why not, in the player's language; empty for a good name.</param>
public readonly record struct ValidationResult(bool IsValid, string Message);

/// <summary>What a name has to be like.</summary>
/// <param name="IgnoreSpace">Spaces don't count towards either length.</param>
public readonly record struct ValidationSettings(int MinLength, int MaxLength, bool IgnoreSpace, bool CanContainSpecialCharacters);
