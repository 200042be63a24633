using System.Text.Json;
using Engine.Loop;

namespace Driver;

/// <summary>Lets a script that waits for an English text be played in Turkish.</summary>
static class Translations
{
    /// <summary>What the features' texts that read just so are in Turkish; none for a text with placeholders.</summary>
    public static IEnumerable<string> InTurkish(string english) =>
        from file in Directory.GetFiles(Path.Combine(App.ContentFolder, "features"), "en.json", SearchOption.AllDirectories)
        from entry in Read(file)
        where entry.Value == english
        select Read(Path.Combine(Path.GetDirectoryName(file)!, "tr.json"))[entry.Key];

    static Dictionary<string, string> Read(string file) =>
        JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file))!;
}
