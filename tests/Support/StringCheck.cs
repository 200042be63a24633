using Engine.Content;
using Engine.Logging;

namespace Engine.Languages;

/// <summary>Compares the files of the string tables: every language is listed, has every key, and has it once.</summary>
static class StringCheck
{
    /// <summary>Every mistake goes to the log.</summary>
    public static void CheckTables()
    {
        foreach (string file in ContentFiles.List("features", ".json"))
        {
            if (file.Split('/') is [_, _, "strings", var name] && Localization.FindLocale(name[..^".json".Length]) == null)
                EngineLog.Error($"content/{file}: its language isn't in strings/languages.json, so nobody reads it.");
        }

        foreach (string table in Localization.Tables)
        {
            var languages = Localization.Locales.Select(locale => (locale.Code, Keys: FilesByKey(locale.Code, table))).ToList();
            foreach (var (key, file) in languages.SelectMany(static language => language.Keys).DistinctBy(static pair => pair.Key))
            {
                foreach (var language in languages.Where(language => !language.Keys.ContainsKey(key)))
                    EngineLog.Error($"content/{file}: \"{key}\" is missing in the language \"{language.Code}\".");
            }
        }
    }

    static Dictionary<string, string> FilesByKey(string locale, string table)
    {
        var files = new Dictionary<string, string>();
        foreach (string file in StringTable.FilesOf(locale, table))
        {
            foreach (string key in StringTable.Read(file).Keys)
            {
                if (!files.TryAdd(key, file)) EngineLog.Error($"content/{file}: \"{key}\" is in content/{files[key]} already.");
            }
        }

        return files;
    }
}
