using System.Text;
using System.Text.RegularExpressions;

namespace Core.Notifications;

/// <summary>The final check of a notification's texts: once it is scheduled with the system, it can't be corrected.</summary>
public static partial class NotificationCopyValidator
{
    /// <summary>Null if both texts can be shown.</summary>
    public static string? FindInvalidReason(NotificationCopy copy) => Check("title", copy.Title) ?? Check("body", copy.Body);

    static string? Check(string field, string? text) =>
        FindFault(text?.Trim()) is { } fault ? $"invalid_copy_{field}_{fault}" : null;

    static string? FindFault(string? text) =>
        string.IsNullOrEmpty(text) ? "blank"
        : LookupError().IsMatch(text) ? "localization_failed"
        : LeakedKey().IsMatch(text) ? "unresolved_key"
        : text.AsSpan().ContainsAny('{', '}') ? "unresolved_token"
        // Half a surrogate pair reads as the replacement character.
        : text.EnumerateRunes().Any(static rune => rune.Value == 0 || rune == Rune.ReplacementChar) ? "malformed_text"
        : null;

    [GeneratedRegex(
        "^No translation found for '|^Load Table Operation Failed$|Could not get localized string", RegexOptions.IgnoreCase)]
    private static partial Regex LookupError();

    [GeneratedRegex(@"^[A-Za-z][A-Za-z0-9_-]*(?:\.[A-Za-z0-9_-]+)+$")]
    private static partial Regex LeakedKey();
}
