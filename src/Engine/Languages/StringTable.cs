using System.Text.Json;
using Engine.Content;
using Engine.Logging;

namespace Engine.Languages;

/// <summary>
/// The texts of one table in one language: content/strings/LANGUAGE/TABLE.json and, for the first table, the file
/// strings/LANGUAGE.json of every feature.
/// </summary>
public sealed class StringTable
{
    readonly Dictionary<string, string> m_texts = [];

    StringTable(string name) => Name = name;

    public string Name { get; }

    public IReadOnlyDictionary<string, string> Texts => m_texts;

    public static StringTable Load(string locale, string name)
    {
        var table = new StringTable(name);
        foreach (string file in FilesOf(locale, name))
        {
            foreach (var (key, text) in Read(file)) table.m_texts.TryAdd(key, text);
        }

        return table;
    }

    internal static IEnumerable<string> FilesOf(string locale, string name)
    {
        var own = ContentFiles.Match($"strings/{locale}/{name}", ".json");
        return name == Localization.Tables[0] ? own.Concat(ContentFiles.Match($"features/*/strings/{locale}", ".json")) : own;
    }

    /// <summary>A damaged file is reported and counts as empty.</summary>
    internal static Dictionary<string, string> Read(string file)
    {
        try { return TextMap.Read(ContentFiles.ReadBytes(file)); }
        catch (JsonException e)
        {
            EngineLog.Error($"content/{file}({e.LineNumber + 1}): {e.Message}");
            return [];
        }
    }
}
