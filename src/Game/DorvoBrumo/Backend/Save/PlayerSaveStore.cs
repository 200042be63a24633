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

    public void PersistSave() => m_save.Write(ToLayer(Engine.Save));

    public void PersistSent() => m_sent.Write(ToLayer(Engine.Sent));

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

    /// <summary>Keeps the layers until their owner plays again.</summary>
    public void SetAside(string owner)
    {
        m_journal.Write(ToLayer(Engine.Journal), owner);
        m_sent.Write(ToLayer(Engine.Sent), owner);
        m_save.Write(ToLayer(Engine.Save), owner);
    }

    /// <summary>Goes on with what was set aside for the owner, if anything was.</summary>
    public void TakeUp(string owner)
    {
        if (ReadSave(owner) is not { } save) return;
        Engine.TakeUp(save, ToUpdate(m_journal.Read(owner)), ToUpdate(m_sent.Read(owner)));
        PersistAll();
        foreach (var slot in (Slot[])[m_save, m_journal, m_sent]) slot.Write(null, owner);
    }

    /// <summary>Also what was set aside.</summary>
    public void Clear()
    {
        foreach (var slot in (Slot[])[m_journal, m_sent, m_save]) slot.Clear();
        m_isJournalChanged = false;
    }

    PlayerSave? ReadSave(string? owner = null) => m_save.Read(owner) is { } layer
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

    static StoredLayer ToLayer(PlayerSave save) => new()
    {
        Ticks = save.Timestamp.Ticks,
        Version = save.Version,
        Json = ToJson(save.Data),
        UpdateRequired = save.UpdateRequired,
    };

    static StoredLayer? ToLayer(PlayerSaveUpdate? update) => update == null ? null : new()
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

        /// <param name="owner">Null for the layer in use; else the account that it was set aside for.</param>
        public StoredLayer? Read(string? owner = null) => m_cache.TryGet(owner ?? name, out var layer) ? layer : null;

        /// <inheritdoc cref="Read"/>
        public void Write(StoredLayer? layer, string? owner = null)
        {
            if (layer == null) m_cache.Delete(owner ?? name);
            else m_cache.CreateOrUpdate(owner ?? name, layer);
            m_cache.CompactBeyond(MaxOutdatedCopies);
        }

        public void Clear() => m_cache.Clear();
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
