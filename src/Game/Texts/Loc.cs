using Engine.Languages;

namespace Core.Texts;

/// <summary>Access to the player-facing texts: the string table "UI" in the player's language.</summary>
public static class Loc
{
    const string Table = "UI";

    static readonly Dictionary<int, string> s_levelHeaders = [];

    /// <summary>The language of the cached headers.</summary>
    static Locale? s_levelHeaderLocale;

    /// <summary>The key itself if there is no such text.</summary>
    public static string Get(string key) => Localization.Get(Table, key);

    /// <summary>With values for the text's placeholders.</summary>
    public static string Get(string key, params ReadOnlySpan<(string Name, object? Value)> variables) => Fill(key, variables);

    /// <summary>For data that may hold a key as well as a text.</summary>
    public static string? GetOrRaw(string? keyOrText) =>
        !string.IsNullOrEmpty(keyOrText) && KeyExists(keyOrText) ? Get(keyOrText) : keyOrText;

    public static bool KeyExists(string key) => Localization.TryGet(Table, key, out _);

    /// <summary>Returns null and logs a warning if the text is missing or isn't fit to show.</summary>
    public static string? GetRequired(string key, params ReadOnlySpan<(string Name, object? Value)> variables)
    {
        if (!Localization.IsInitialized) return null;
        try
        {
            bool exists = KeyExists(key);
            string text = exists ? Fill(key, variables) : "";
            if (!string.IsNullOrWhiteSpace(text)) return text;
            string reason = exists ? "empty result" : "translation not found";
            Log.Warning($"[Loc] Required UI localization '{key}' failed: {reason}.");
        }
        catch (FormatException exception)
        {
            Log.Warning($"[Loc] Required UI localization '{key}' threw {exception.GetType().Name}: {exception.Message}");
        }

        return null;
    }

    /// <summary>"Level 12"; cached, since many rows show it.</summary>
    public static string LevelHeader(int level)
    {
        if (!Localization.IsInitialized) return MakeLevelHeader(level);
        if (s_levelHeaderLocale != Localization.SelectedLocale) s_levelHeaders.Clear();
        s_levelHeaderLocale = Localization.SelectedLocale;
        if (!s_levelHeaders.TryGetValue(level, out string? header)) s_levelHeaders[level] = header = MakeLevelHeader(level);
        return header;
    }

    /// <summary>Numbers keep their type, which selects the plural form; other values are passed as strings.</summary>
    public static void SetVariable(LocalizedString text, string name, object? value)
    {
        switch (value)
        {
            case int number: text.SetVariable(name, number); break;
            case long number: text.SetVariable(name, number); break;
            case float number: text.SetVariable(name, number); break;
            case bool flag: text.SetVariable(name, flag); break;
            default: text.SetVariable(name, value?.ToString() ?? ""); break;
        }
    }

    static string MakeLevelHeader(int level) => Get("common.level_header", ("n", level));

    static string Fill(string key, ReadOnlySpan<(string Name, object? Value)> variables)
    {
        var text = new LocalizedString(Table, key);
        foreach (var (name, value) in variables) SetVariable(text, name, value);
        return text.Text;
    }
}
