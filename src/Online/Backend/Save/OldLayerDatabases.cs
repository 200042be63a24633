using System.Text.Json;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>A save whose layers lie in a database each.</summary>
static class OldLayerDatabases
{
    const string PlayerSaveName = "player_save";
    const string JournalName = "player_save_journal";
    const string SentName = "player_save_sent";

    static readonly string[] s_names = [PlayerSaveName, JournalName, SentName];

    public static bool Exist => Array.Exists(s_names, LocalDatabaseService.Exists);

    public static void TakeOver(StoredLayer save, StoredLayer journal, StoredLayer sent)
    {
        if (Read(PlayerSaveName) is { } oldSave) save.Write(oldSave.ToSave());
        if (Read(JournalName) is { } oldJournal) journal.Write(oldJournal.ToUpdate());
        if (Read(SentName) is { } oldSent) sent.Write(oldSent.ToUpdate());
    }

    /// <summary>What can't be deleted now is left to the next start.</summary>
    public static void Delete()
    {
        foreach (string name in s_names) LocalDatabaseService.TryDelete(name);
    }

    static Document? Read(string name) =>
        LocalDatabaseService.Exists(name) && new LocalCache<Document>(name).TryGet(name, out var document) ? document : null;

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
