using System.Text;
using System.Text.Json;
using Engine.Content;

namespace Game.Tests.Backend;

/// <summary>
/// A saved game with each layer of the cloud save in a database of its own, and what there is to know of them in the preferences.
/// </summary>
static class EarlierSave
{
    const string Private = "~", Layers = "~cloud_";

    /// <summary>Rewrites the data folder, whose game has ended.</summary>
    public static void Restore(string folder)
    {
        var values = new Dictionary<string, string>();
        foreach (string key in Keys()) values[key] = GlobalSave.ReadString(key)!;
        WriteLayer("player_save", "save");
        WriteLayer("player_save_journal", "journal");
        WriteLayer("player_save_sent", "sent");

        string path = Path.Combine(folder, "preferences.json");
        var preferences = TextMap.Read(File.ReadAllBytes(path));
        foreach (var (key, value) in values)
        {
            if (key.StartsWith(Private + "player_save_")) preferences[key[Private.Length..]] = value;
        }

        File.WriteAllBytes(path, TextMap.ToJson(preferences));
        foreach (string key in values.Keys.Where(static key => key.StartsWith(Private))) values.Remove(key);
        File.WriteAllBytes(Path.Combine(folder, "saves", "android", "default.json"), TextMap.ToJson(values));
    }

    static List<string> Keys()
    {
        var keys = new List<string>();
        GlobalSave.GetKeys(keys);
        return keys;
    }

    static void WriteLayer(string name, string layer)
    {
        string prefix = $"{Layers}{layer}.";
        var cache = new LocalCache<Layer>(name);
        if (GlobalSave.ReadString(prefix)?.Split(' ') is not [var ticks, var version, var note]) return;
        var texts = Keys().Where(key => key.StartsWith(prefix) && key != prefix)
            .Select(key => (Key: key[prefix.Length..], Text: GlobalSave.ReadString(key)!))
            .ToLookup(static value => value.Text == "\\");
        var members = texts[false].Select(static value =>
            $"{JsonSerializer.Serialize(value.Key)}:{(value.Text is ['\\', .. var json] ? json : JsonSerializer.Serialize(value.Text))}");
        cache.CreateOrUpdate(name, new Layer
        {
            Ticks = long.Parse(ticks),
            Version = int.Parse(version),
            UpdateId = note,
            Json = Encoding.UTF8.GetBytes($"{{{string.Join(',', members)}}}"),
            DeletedKeys = [.. texts[true].Select(static value => value.Key)],
        });
    }

    sealed class Layer
    {
        public long Ticks { get; set; }

        public int Version { get; set; }

        public byte[] Json { get; set; } = [];

        public string[] DeletedKeys { get; set; } = [];

        public string UpdateId { get; set; } = "";

        public bool UpdateRequired { get; set; }
    }
}
