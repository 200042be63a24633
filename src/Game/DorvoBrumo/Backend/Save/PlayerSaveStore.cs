using System.Buffers;
using System.Text.Json;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Save;

/// <summary>The cloud save and its copy on the disk: three layers, each one document that is written whole.</summary>
sealed class PlayerSaveStore
{
    readonly Slot m_save = new("player_save");
    readonly Slot m_journal = new("player_save_journal");
    readonly Slot m_sent = new("player_save_sent");

    readonly Func<bool> m_persistChangedJournal;
    bool m_isJournalChanged;
    bool m_isJournalStuck;

    /// <inheritdoc cref="PlayerSaveEngine(PlayerSave, PlayerSaveUpdate, PlayerSaveUpdate, Action{string, Type, object})"/>
    public PlayerSaveStore(Action<string, Type, object> conversionFailed)
    {
        m_persistChangedJournal = PersistChangedJournal;
        var journal = ToUpdate(m_journal.Read());
        Engine = new PlayerSaveEngine(ReadSave(), journal, ToUpdate(m_sent.Read()), conversionFailed);
        if (journal != null && journal != Engine.Journal) PersistJournal();
    }

    public PlayerSaveEngine Engine { get; }

    /// <summary>
    /// The journal is stored once a frame, always before the disk save: its values override those on disk, so an older journal
    /// would undo half of an atomic save step.
    /// </summary>
    public void OnJournalChanged()
    {
        m_isJournalChanged = true;
        GlobalSave.CurrentFile.PrecedeNextSave(m_persistChangedJournal);
    }

    /// <summary>False on a full disk, say. Then the disk save waits as well, since the older journal would hide half of it.</summary>
    public bool PersistChangedJournal()
    {
        try
        {
            if (m_isJournalChanged) PersistJournal();
            m_isJournalStuck = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (!m_isJournalStuck)
                Log.Exception(new IOException(
                    "[PlayerSaveService] The journal can't be stored; it is tried again with the next save.", e));
            m_isJournalStuck = true;
        }

        return !m_isJournalStuck;
    }

    public void PersistSave() => m_save.Write(new StoredLayer
    {
        Ticks = Engine.Save.Timestamp.Ticks,
        Version = Engine.Save.Version,
        Json = ToJson(Engine.Save.Data),
        UpdateRequired = Engine.Save.UpdateRequired,
    });

    public void PersistSent() => m_sent.Write(Engine.Sent is { } sent ? ToLayer(sent) : null);

    public void PersistJournal()
    {
        m_journal.Write(ToLayer(Engine.Journal));
        m_isJournalChanged = false;
    }

    /// <summary>
    /// The changes are written first: after a kill in between, they must not sit on top of a save they weren't made for.
    /// </summary>
    public void PersistAll()
    {
        PersistJournal();
        PersistSent();
        PersistSave();
    }

    PlayerSave? ReadSave() => m_save.Read() is { } layer
        ? new PlayerSave(layer.Timestamp(), layer.Version, layer.Values()) { UpdateRequired = layer.UpdateRequired }
        : null;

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
