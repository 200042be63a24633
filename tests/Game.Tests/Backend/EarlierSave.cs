using System.Text;
using System.Text.Json;
using Engine.Content;

namespace Game.Tests.Backend;

/// <summary>
/// A saved game as earlier versions left it: each layer of the cloud save in a database of its own, what there is to know of them in
/// the preferences, and a backup that is one save older than the file.
/// </summary>
static class EarlierSave
{
    const string Private = "~", Layers = "~cloud_";
    const string SaveName = "player_save", JournalName = "player_save_journal";

    /// <summary>Rewrites the data folder, whose game has ended.</summary>
    public static void Restore(string folder)
    {
        var values = new Dictionary<string, string>();
        foreach (string key in Keys()) values[key] = GlobalSave.ReadString(key)!;
        WriteLayer(SaveName, "save");
        WriteLayer(JournalName, "journal");
        WriteLayer("player_save_sent", "sent");

        CopyNotes(folder, values);
        foreach (string key in values.Keys.Where(static key => key.StartsWith(Private))) values.Remove(key);
        string path = PathOf(folder);
        File.WriteAllBytes(path, TextMap.ToJson(values));
        values["Int_Coin"] = "1";
        File.WriteAllBytes(path + ".bak", TextMap.ToJson(values));
    }

    /// <summary>An earlier version writes a value into a save of this one, and keeps what it doesn't know as texts.</summary>
    /// <param name="connects">It has agreed with the server, whose save is the last that this version knows of.</param>
    public static void Continue(string folder, string key, string value, bool connects = false)
    {
        var values = new Dictionary<string, string>();
        using (var save = JsonDocument.Parse(File.ReadAllBytes(PathOf(folder))))
        {
            foreach (var member in save.RootElement.EnumerateObject()) values[member.Name] = member.Value.ToString();
        }

        values[key] = value;
        File.WriteAllBytes(PathOf(folder), TextMap.ToJson(values));
        new LocalCache<Layer>(JournalName).CreateOrUpdate(JournalName, new Layer { Json = "{}"u8.ToArray() });
        LocalDatabaseService.Close(JournalName);
        if (!connects) return;

        WriteLayer(SaveName, "save");
        LocalDatabaseService.Close(SaveName);
        CopyNotes(folder, values);
    }

    static void CopyNotes(string folder, Dictionary<string, string> values)
    {
        string path = Path.Combine(folder, "preferences.json");
        var preferences = TextMap.Read(File.ReadAllBytes(path));
        foreach (var (key, value) in values)
        {
            if (key.StartsWith(Private + "player_save_")) preferences[key[Private.Length..]] = value;
        }

        File.WriteAllBytes(path, TextMap.ToJson(preferences));
    }

    static string PathOf(string folder) => Path.Combine(folder, "saves", "android", "default.json");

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
