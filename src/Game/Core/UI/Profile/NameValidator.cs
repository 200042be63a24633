using System.Text.RegularExpressions;
using Core.Texts;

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
