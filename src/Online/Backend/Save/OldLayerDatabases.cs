using System.Text.Json;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>Earlier versions kept each layer of the cloud save in a database of its own.</summary>
static class OldLayerDatabases
{
    const string PlayerSaveName = "player_save";
    const string JournalName = "player_save_journal";
    const string SentName = "player_save_sent";

    static readonly string[] s_names = [PlayerSaveName, JournalName, SentName];

    public static bool Exist => Array.Exists(s_names, LocalDatabaseService.Exists);

    /// <summary>Whether a save that was agreed on with the server is among them.</summary>
    public static bool HoldSave =>
        LocalDatabaseService.Exists(PlayerSaveName) && new LocalCache<Document>(PlayerSaveName).Exists(PlayerSaveName);

    /// <summary>Replaces the layers, also those that were set aside, by what the databases hold.</summary>
    public static void TakeOver(string saveLayer, string journalLayer, string sentLayer)
    {
        using var step = GlobalSave.BeginStep();
        Read(PlayerSaveName, (owner, layer) => new StoredLayer(saveLayer, owner).Write(layer.ToSave()));
        Read(JournalName, (owner, layer) => new StoredLayer(journalLayer, owner).Write(layer.ToUpdate()));
        Read(SentName, (owner, layer) => new StoredLayer(sentLayer, owner).Write(layer.ToUpdate()));
    }

    /// <summary>For when the layers are on the disk. What can't be deleted now is left to the next start.</summary>
    public static void Delete()
    {
        foreach (string name in s_names) LocalDatabaseService.TryDelete(name);
    }

    static void Read(string name, Action<string?, Document> take)
    {
        if (!LocalDatabaseService.Exists(name)) return;
        var cache = new LocalCache<Document>(name);
        foreach (string id in cache.GetIds())
        {
            PlayerSaveLog.Guard($"A layer of {name} is damaged.", () =>
            {
                if (cache.TryGet(id, out var document)) take(id == name ? null : id, document);
            });
        }
    }

    sealed class Document
    {
        public long Ticks { get; set; }

        public int Version { get; set; }

        public byte[] Json { get; set; } = [];

        public string[] DeletedKeys { get; set; } = [];

        public string UpdateId { get; set; } = "";

        public bool UpdateRequired { get; set; }

        public PlayerSave ToSave() => new(Timestamp(), Version, Values()) { UpdateRequired = UpdateRequired };

        public PlayerSaveUpdate ToUpdate() => new()
        {
            PrevTimestamp = Timestamp(),
            Version = Version,
            Data = Values(),
            DeletedKeys = [.. DeletedKeys],
            UpdateId = UpdateId,
        };

        DateTime Timestamp() => new(Ticks, DateTimeKind.Utc);

        Dictionary<string, object?> Values() => OpenValueJsonConverter.ToMap(JsonElement.Parse(Json));
    }
}
