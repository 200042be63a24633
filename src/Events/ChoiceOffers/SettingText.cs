namespace Core.LiveOps.ChoiceOffers;

/// <summary>Ids and keys in documents, where a blank one counts as left out.</summary>
static class SettingText
{
    /// <summary>The first non-blank value, trimmed; null if both are blank.</summary>
    public static string? FirstNotBlank(string? first, string? second = null) =>
        !string.IsNullOrWhiteSpace(first) ? first.Trim() : !string.IsNullOrWhiteSpace(second) ? second.Trim() : null;
}
