using Engine.Device;
using Engine.Languages;

namespace Foundation;

/// <summary>
/// Looks up texts by key across all tables, and selects the language. Numbers are formatted alike in all languages.
/// </summary>
public sealed class LocalizationService : Service<LocalizationService>
{
    internal const string SelectedLocaleKey = "preferred_locale";

    static readonly LocalizedString s_empty = new();

    /// <summary>The language chosen through <see cref="SetLanguage"/>; null until then.</summary>
    public Locale? SelectedLocale { get; private set; }

    public override void OnCreate()
    {
        if (!Localization.IsInitialized) Log.Exception(new InvalidOperationException("Localization Initialize failed"));
    }

    public IReadOnlyList<Locale>? GetAvailableLocales() => Localization.IsInitialized ? Localization.Locales : null;

    /// <summary>An unknown code gives the default language.</summary>
    public Locale? GetLocaleByLanguageCode(string languageCode) =>
        Localization.IsInitialized ? Localization.FindLocale(languageCode) ?? Localization.DefaultLocale : null;

    /// <summary>Changes all texts at once and is remembered for the next start.</summary>
    public void SetLanguage(string languageCode)
    {
        if (GetLocaleByLanguageCode(languageCode) is not { } locale) return;
        SelectedLocale = locale;
        Localization.Select(locale);
        SavePreferredLocale();
    }

    public void SavePreferredLocale()
    {
        if (SelectedLocale != null) Preferences.SetText(SelectedLocaleKey, SelectedLocale.Code);
    }

    public StringEntry? GetTableEntry(string tableKey, string key) => Localization.TryGet(tableKey, key, out var entry) ? entry : null;

    /// <summary>The first table that has the key.</summary>
    public StringEntry? GetTableEntry(string key) => Localization.TryGet(key, out var entry) ? entry : null;

    /// <summary>An empty text for a missing entry.</summary>
    public LocalizedString GetLocalizedStringFromTableEntry(
        StringEntry? entry, params ReadOnlySpan<(string Name, TextVariable Variable)> arguments)
    {
        if (entry is not { } found) return s_empty;
        var text = new LocalizedString(found.Table, found.Key);
        foreach (var (name, variable) in arguments) text.ShareVariable(name, variable);
        return text;
    }

    /// <summary>The text of a key in the player's language, or an empty one.</summary>
    public string GetString(string key, params ReadOnlySpan<(string Name, TextVariable Variable)> arguments) =>
        GetLocalizedStringFromTableEntry(GetTableEntry(key), arguments).Text;
}
