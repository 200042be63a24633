using System.Buffers;
using System.Text.Json;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>The three layers of the cloud save on the disk, each one document that is written whole.</summary>
sealed class PlayerSaveStore
{
    readonly Slot m_save = new("player_save");
    readonly Slot m_journal = new("player_save_journal");
    readonly Slot m_sent = new("player_save_sent");

    public PlayerSave? ReadSave() => m_save.Read() is { } layer
        ? new PlayerSave(layer.Timestamp(), layer.Version, layer.Values()) { UpdateRequired = layer.UpdateRequired }
        : null;

    public PlayerSaveUpdate? ReadJournal() => ToUpdate(m_journal.Read());

    public PlayerSaveUpdate? ReadSent() => ToUpdate(m_sent.Read());

    public void WriteSave(PlayerSave save) => m_save.Write(new StoredLayer
    {
        Ticks = save.Timestamp.Ticks,
        Version = save.Version,
        Json = ToJson(save.Data),
        UpdateRequired = save.UpdateRequired,
    });

    public void WriteJournal(PlayerSaveUpdate journal) => m_journal.Write(ToLayer(journal));

    public void WriteSent(PlayerSaveUpdate? sent) => m_sent.Write(sent == null ? null : ToLayer(sent));

    static PlayerSaveUpdate? ToUpdate(StoredLayer? layer) => layer == null ? null : new()
    {
        PrevTimestamp = layer.Timestamp(),
        Version = layer.Version,
        Data = layer.Values(),
        DeletedKeys = [.. layer.DeletedKeys],
        UpdateId = layer.UpdateId,
    };

    static StoredLayer ToLayer(PlayerSaveUpdate update) => new()
    {
        Ticks = update.PrevTimestamp.Ticks,
        Version = update.Version,
        Json = ToJson(update.Data),
        DeletedKeys = [.. update.DeletedKeys],
        UpdateId = update.UpdateId,
    };

    static byte[] ToJson(Dictionary<string, object?> values)
    {
        var buffer = new ArrayBufferWriter<byte>();
        using (var writer = new Utf8JsonWriter(buffer)) OpenValueJsonConverter.WritePlain(writer, values);
        return buffer.WrittenSpan.ToArray();
    }

    sealed class Slot(string name)
    {
        /// <summary>
        /// Compaction threshold: each write appends the whole document to its file, and offline the journal holds all progress.
        /// </summary>
        const int MaxOutdatedCopies = 256;

        readonly LocalCache<StoredLayer> m_cache = new(name);

        public StoredLayer? Read() => m_cache.TryGet(name, out var layer) ? layer : null;

        public void Write(StoredLayer? layer)
        {
            if (layer == null) m_cache.Delete(name);
            else m_cache.CreateOrUpdate(name, layer);
            m_cache.CompactBeyond(MaxOutdatedCopies);
        }
    }

    sealed class StoredLayer
    {
        /// <summary>
        /// Ticks, not a date: the database would truncate a date to milliseconds, and the server's save would always look newer.
        /// </summary>
        public long Ticks { get; set; }

        public int Version { get; set; }

        public byte[] Json { get; set; } = [];

        public string[] DeletedKeys { get; set; } = [];

        public string UpdateId { get; set; } = "";

        public bool UpdateRequired { get; set; }

        public DateTime Timestamp() => new(Ticks, DateTimeKind.Utc);

        public Dictionary<string, object?> Values() => OpenValueJsonConverter.ToMap(JsonElement.Parse(Json));
    }
}
