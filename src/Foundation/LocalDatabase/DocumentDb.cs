using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using System.Text;
using Engine.Loop;
using MongoDB.Bson;
using MongoDB.Bson.IO;
using MongoDB.Bson.Serialization;
using MongoDB.Bson.Serialization.Conventions;
using MongoDB.Bson.Serialization.Serializers;

namespace Foundation;

/// <summary>
/// A key-value store in an append-only file: a write appends a record, and marks the one that it replaces. So a program may
/// be killed at any moment, and even when the power fails no more than the last moment is lost; writes don't wait for the disk.
/// The file is compacted when it is opened. Thread-safe.
/// </summary>
public sealed class DocumentDb : IDisposable
{
    public const int DefaultMaxDocuments = 1000;

    readonly DocumentFile m_file;
    readonly TimeSpan? m_timeToLive;
    readonly int m_maxDocuments;
    readonly Lock m_lock = new();

    /// <summary>The newest record of each key; the list holds them in the order of the file, the oldest write first.</summary>
    readonly Dictionary<string, LinkedListNode<DocumentRecord>> m_index = new(StringComparer.Ordinal);

    readonly LinkedList<DocumentRecord> m_records = [];

    readonly MemoryStream m_writeBuffer = new();
    int m_deletedCount;

    static DocumentDb()
    {
        // Must be set before the first type is serialized. Keeps records from a newer version of the game readable.
        ConventionRegistry.Register(
            "LocalDatabaseIgnoreExtraElements", new ConventionPack { new IgnoreExtraElementsConvention(true) }, _ => true);
        BsonSerializer.TryRegisterSerializer(new GuidSerializer(GuidRepresentation.Standard));
    }

    /// <param name="filePath">Created when missing.</param>
    /// <param name="timeToLive">How long after its last write a document expires; without one, never.</param>
    /// <param name="maxDocuments">Beyond this number a new document evicts the one written longest ago.</param>
    public DocumentDb(string filePath, TimeSpan? timeToLive = null, int? maxDocuments = null)
    {
        m_file = new DocumentFile(filePath);
        m_timeToLive = timeToLive;
        m_maxDocuments = maxDocuments ?? DefaultMaxDocuments;
        using var flush = m_file.FlushLock.EnterScope();
        if (!LoadIndex()) Compact();
    }

    public string Name => m_file.Name;

    /// <summary>Includes expired documents that haven't been accessed since.</summary>
    public int Count
    {
        get
        {
            lock (m_lock) return m_index.Count;
        }
    }

    /// <summary>The number of deleted records that remain in the file until the next compaction.</summary>
    public int DeletedCount
    {
        get
        {
            lock (m_lock) return m_deletedCount;
        }
    }

    public static string GenerateId() => Guid.NewGuid().ToString("N");

    /// <summary>Doesn't check whether the document has expired.</summary>
    public bool Exists(string key)
    {
        lock (m_lock) return m_index.ContainsKey(key);
    }

    /// <summary>True when the key is new.</summary>
    public bool Put<T>(string? key, T document)
    {
        key ??= GenerateId();
        int keyLength = Encoding.UTF8.GetByteCount(key);
        if (keyLength > DocumentRecord.MaxKeyLength)
            throw new ArgumentException($"Key exceeds the maximum length of {DocumentRecord.MaxKeyLength} bytes.", nameof(key));
        lock (m_lock)
        {
            // The header is written once the value's length is known.
            int headerLength = DocumentRecord.FixedLength + keyLength;
            m_writeBuffer.SetLength(headerLength);
            m_writeBuffer.Position = headerLength;
            using (var writer = new BsonBinaryWriter(m_writeBuffer)) BsonSerializer.Serialize(writer, document);
            return Append(key, keyLength, valueLength: (int)m_writeBuffer.Length - headerLength);
        }
    }

    /// <summary>False when the document is missing, expired or unreadable; the last leaves a line in the log.</summary>
    public bool TryGet<T>(string key, out T? document)
    {
        lock (m_lock)
        {
            document = default;
            return TryFind(key, out var record) && TryRead(record, out document);
        }
    }

    /// <summary>The most recently written first, up to the limit, of those that the predicate accepts.</summary>
    public List<T> GetLast<T>(int limit, Predicate<T>? predicate = null)
    {
        var found = new List<T>();
        lock (m_lock)
        {
            PurgeExpiredRecords();
            for (var node = m_records.Last; node != null && found.Count < limit; node = node.Previous)
            {
                if (TryRead(node.Value, out T? document) && (predicate == null || predicate(document!))) found.Add(document!);
            }
        }
        return found;
    }

    /// <summary>All readable documents, oldest write first.</summary>
    public List<KeyValuePair<string, T>> All<T>()
    {
        var all = new List<KeyValuePair<string, T>>();
        lock (m_lock)
        {
            PurgeExpiredRecords();
            foreach (var record in m_records)
            {
                if (TryRead(record, out T? document)) all.Add(new(record.Key, document!));
            }
        }
        return all;
    }

    public bool Delete(string key)
    {
        lock (m_lock)
        {
            if (!m_index.TryGetValue(key, out var node)) return false;
            Forget(node.Value);
            FinishDeleting();
            return true;
        }
    }

    /// <summary>Returns how many documents were deleted.</summary>
    public int DeleteWhere<T>(Predicate<T> predicate)
    {
        lock (m_lock)
        {
            PurgeExpiredRecords();
            return DeleteRecords(record => TryRead(record, out T? document) && predicate(document!));
        }
    }

    public void Clear()
    {
        lock (m_lock)
        {
            m_file.SetLength(0);
            m_index.Clear();
            m_records.Clear();
            m_deletedCount = 0;
        }
    }

    /// <summary>Deletes what has expired and what exceeds the limit.</summary>
    public void Truncate()
    {
        lock (m_lock)
        {
            PurgeExpiredRecords();
            EvictOldest();
        }
    }

    /// <summary>Compacts the database: writes the live documents to a new file, in order, and switches to it.</summary>
    public void Defragment()
    {
        using var flush = m_file.FlushLock.EnterScope();
        lock (m_lock)
        {
            if (m_deletedCount > 0) Compact();
        }
    }

    /// <summary>The maintenance that runs after a database has been opened.</summary>
    public void TruncateAndDefragment()
    {
        using var flush = m_file.FlushLock.EnterScope();
        lock (m_lock)
        {
            Truncate();
            int deleted = m_deletedCount;
            Defragment();
            if (deleted > 0) Log.Message($"[DB] {Name}: {Count} docs, {deleted} truncated");
        }
    }

    public void Dispose()
    {
        using var flush = m_file.FlushLock.EnterScope();
        lock (m_lock) m_file.Dispose();
    }

    /// <summary>False when there are damaged bytes between the records. Those at the end are cut off.</summary>
    bool LoadIndex()
    {
        m_index.Clear();
        m_records.Clear();
        m_deletedCount = 0;
        m_file.Rewind();

        byte[] start = ArrayPool<byte>.Shared.Rent(DocumentFile.LongestStart);
        bool isWhole = true;
        for (long offset = 0; offset < m_file.Length;)
        {
            int count = m_file.Read(offset, start.AsSpan(0, DocumentFile.LongestStart));
            try
            {
                var record = DocumentRecord.Read(start.AsSpan(0, count), offset, m_file.Length - offset, out bool isDeleted);
                // A record supersedes earlier ones with its key, even if it is marked as deleted.
                if (m_index.TryGetValue(record.Key, out var earlier)) record = record with { Predecessor = earlier.Value.Offset };
                Unindex(record.Key);
                if (isDeleted) m_deletedCount++;
                else m_index[record.Key] = m_records.AddLast(record);
                offset = record.End;
            }
            catch (InvalidDataException exception)
            {
                long damaged = offset;
                offset = m_file.FindRecord(damaged + 1);
                Log.Error(
                    $"Error loading index from {m_file.FilePath}: {exception.Message}. {offset - damaged} bytes at {damaged} are "
                    + $"skipped, {m_index.Count} documents before them are intact.");
                if (offset == m_file.Length) m_file.SetLength(damaged);
                else isWhole = false;
            }
        }
        ArrayPool<byte>.Shared.Return(start);
        return isWhole;
    }

    void Compact()
    {
        if (m_file.TryReduceTo(m_records)) LoadIndex();
    }

    /// <summary>Adds the record that the buffer holds. Returns whether the key is new.</summary>
    bool Append(string key, int keyLength, int valueLength)
    {
        if (DocumentRecord.DataLength(keyLength, valueLength) > DocumentRecord.MaxDataLength)
            throw new ArgumentException($"Record {key} exceeds the maximum size of {DocumentRecord.MaxDataLength} bytes.");

        bool isNew = !m_index.TryGetValue(key, out var replaced);
        var record = new DocumentRecord(key, m_file.Length, keyLength, Time.UtcNow.UtcTicks, valueLength)
        {
            Predecessor = replaced?.Value.Offset,
        };
        record.WriteHeader(m_writeBuffer.GetBuffer());
        m_file.Append(m_writeBuffer.GetBuffer().AsSpan(0, record.Length));

        // Marked after the append: a kill in between leaves two records, of which the later one counts.
        if (replaced != null) Forget(replaced.Value, DocumentRecord.Replaced);
        m_index[key] = m_records.AddLast(record);
        if (isNew) EvictOldest();
        return isNew;
    }

    bool TryFind(string key, [MaybeNullWhen(false)] out DocumentRecord record)
    {
        record = default;
        if (!m_index.TryGetValue(key, out var node)) return false;
        if (IsExpired(node.Value))
        {
            Delete(key);
            return false;
        }

        record = node.Value;
        return true;
    }

    bool TryRead<T>(DocumentRecord record, out T? document)
    {
        byte[] buffer = ArrayPool<byte>.Shared.Rent(record.ValueLength);
        try
        {
            m_file.ReadExactly(record.Offset + record.HeaderLength, buffer.AsSpan(0, record.ValueLength));
            using var reader = new BsonBinaryReader(new MemoryStream(buffer, 0, record.ValueLength, writable: false));
            document = BsonSerializer.Deserialize<T>(reader);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidDataException(
                $"Deserialization failed for key '{record.Key}' with type '{typeof(T).Name}'.", exception));
            document = default;
            return false;
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(buffer);
        }
    }

    bool Unindex(string key)
    {
        if (!m_index.Remove(key, out var node)) return false;
        m_records.Remove(node);
        m_deletedCount++;
        return true;
    }

    void Forget(DocumentRecord record, byte state = DocumentRecord.Deleted)
    {
        Unindex(record.Key);

        // Otherwise an even older document could come back, also one whose successor was deleted.
        if (record.Predecessor is { } older) m_file.Mark(older, DocumentRecord.Deleted);
        m_file.Mark(record.Offset, state);
    }

    void FinishDeleting()
    {
        if (m_index.Count == 0) Clear();
        else m_file.RequestFlush();
    }

    void PurgeExpiredRecords()
    {
        if (m_timeToLive != null) DeleteRecords(IsExpired);
    }

    void EvictOldest()
    {
        if (m_index.Count <= m_maxDocuments) return;
        while (m_index.Count > Math.Max(m_maxDocuments, 0)) Forget(m_records.First!.Value);
        FinishDeleting();
    }

    int DeleteRecords(Predicate<DocumentRecord> isOver)
    {
        // Selected before any is deleted: the predicate may throw.
        var chosen = m_records.Where(record => isOver(record)).ToList();
        foreach (var record in chosen) Forget(record);
        if (chosen.Count > 0) FinishDeleting();
        return chosen.Count;
    }

    bool IsExpired(DocumentRecord record)
    {
        if (m_timeToLive is not { } timeToLive) return false;
        if (record.LastModifiedTicks < 0 || record.LastModifiedTicks > DateTime.MaxValue.Ticks) return true;
        // Compared as an age, which can't overflow.
        return Time.UtcNow.UtcTicks - record.LastModifiedTicks > timeToLive.Ticks;
    }
}
