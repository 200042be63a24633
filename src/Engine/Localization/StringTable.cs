using System.Text.Json;
using Engine.Assets;
using Engine.Logging;

namespace Engine.Localization;

/// <summary>The texts of one table in one language, read from content/strings/LANGUAGE/TABLE.json.</summary>
public sealed class StringTable
{
    readonly Dictionary<string, string> m_texts;

    StringTable(string name, Dictionary<string, string> texts)
    {
        Name = name;
        m_texts = texts;
    }

    public string Name { get; }

    public IReadOnlyDictionary<string, string> Texts => m_texts;

    public static StringTable Load(string locale, string name)
    {
        string file = $"strings/{locale}/{name}.json";
        try
        {
            if (ContentFiles.Exists(file)) return new StringTable(name, TextMap.Read(ContentFiles.ReadBytes(file)));
        }
        catch (JsonException e)
        {
            EngineLog.Error($"content/{file}({e.LineNumber + 1}): {e.Message}");
        }

        return new StringTable(name, []);
    }
}
