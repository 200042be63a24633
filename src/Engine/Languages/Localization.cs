using System.Text.Json;
using Engine.Content;
using Engine.Logging;
using Engine.Objects;

namespace Engine.Languages;

/// <summary>
/// The game's texts in the player's language. Tables are searched in the order of their list; a text that a language lacks
/// comes from the default one. content/strings/languages.json names the languages and the tables.
/// </summary>
public static class Localization
{
    static readonly Dictionary<string, StringTable> s_selected = [];
    static readonly Dictionary<string, StringTable> s_default = [];

    /// <summary>Another language was selected. Texts on the screen refresh themselves.</summary>
    public static event Action<Locale>? SelectedLocaleChanged;

    /// <summary>Raised with table and key for a text that no language has.</summary>
    public static event Action<string, string>? TranslationNotFound;

    public static IReadOnlyList<Locale> Locales { get; private set; } = [];

    public static IReadOnlyList<string> Tables { get; private set; } = [];

    public static List<ILocaleSelector> StartupSelectors { get; } = [];

    public static Locale DefaultLocale => Locales[0];

    public static Locale? SelectedLocale { get; private set; }

    public static bool IsInitialized => SelectedLocale != null;

    /// <summary>Reads the tables in the selectors' language. False if the list of languages is missing or damaged.</summary>
    public static bool Initialize()
    {
        try
        {
            using var file = JsonDocument.Parse(ContentFiles.ReadBytes("strings/languages.json"));
            Locales = [.. file.RootElement.GetProperty("languages").EnumerateObject()
                .Select(static l => new Locale(l.Name, l.Value.GetString()!))];
            Tables = [.. file.RootElement.GetProperty("tables").EnumerateArray().Select(static t => t.GetString()!)];
        }
        catch (Exception e) when (e is JsonException or IOException or KeyNotFoundException or InvalidOperationException)
        {
            EngineLog.Error($"content/strings/languages.json: {e.Message}");
            return false;
        }

        Locale? wanted = null;
        foreach (var selector in StartupSelectors) wanted ??= selector.GetStartupLocale(Locales);
        Select(wanted ?? DefaultLocale);
        return true;
    }

    public static void Select(Locale locale)
    {
        if (locale == SelectedLocale) return;
        SelectedLocale = locale;
        foreach (string table in Tables)
        {
            if (!s_default.ContainsKey(table)) s_default[table] = StringTable.Load(DefaultLocale.Code, table);
            s_selected[table] = locale == DefaultLocale ? s_default[table] : StringTable.Load(locale.Code, table);
        }

        Listeners.Notify(SelectedLocaleChanged, locale);
    }

    public static Locale? FindLocale(string code) => Locales.FirstOrDefault(l => l.Code == code);

    public static bool TryGet(string table, string key, out StringEntry entry)
    {
        bool found = s_selected.TryGetValue(table, out var texts) && texts.Texts.ContainsKey(key)
            || s_default.TryGetValue(table, out texts) && texts.Texts.ContainsKey(key);
        entry = found ? new StringEntry(table, key, texts!.Texts[key]) : default;
        return found;
    }

    /// <summary>The first table that has the key gives the text.</summary>
    public static bool TryGet(string key, out StringEntry entry)
    {
        foreach (string table in Tables)
        {
            if (TryGet(table, key, out entry)) return true;
        }

        entry = default;
        return false;
    }

    /// <summary>The text with its placeholders, or the key itself, so that a missing text can be seen and searched for.</summary>
    public static string Get(string table, string key)
    {
        if (TryGet(table, key, out var entry)) return entry.Text;
        Listeners.Notify(TranslationNotFound, table, key);
        return key;
    }

    internal static void Reset()
    {
        s_selected.Clear();
        s_default.Clear();
        StartupSelectors.Clear();
        (Locales, Tables, SelectedLocale, SelectedLocaleChanged, TranslationNotFound) = ([], [], null, null, null);
    }
}
