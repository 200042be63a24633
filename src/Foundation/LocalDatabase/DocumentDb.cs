using Microsoft.Win32.SafeHandles;
using MongoDB.Bson;
using MongoDB.Bson.Serialization;
using MongoDB.Bson.Serialization.Conventions;
using MongoDB.Bson.Serialization.Serializers;

namespace Foundation;

/// <summary>
/// A key-value store in an append-only file: a write appends a record, and marks the one that it replaces. So a program may
/// be killed at any moment, and even when the power fails no more than the last moment is lost; writes don't wait for the disk.
/// The file is compacted when it is opened. Thread-safe.
/// </summary>
public sealed partial class DocumentDb : IDisposable
{
    public const int DefaultMaxDocuments = 1000;

    readonly string m_filePath;
    readonly TimeSpan? m_timeToLive;
    readonly int m_maxDocuments;
    readonly Lock m_lock = new();

    /// <summary>
    /// Held during a flush. Closing takes it before the other lock; otherwise the file would stay open until the flush ends, and
    /// couldn't be reopened or replaced.
    /// </summary>
    readonly Lock m_flushLock = new();

    /// <summary>The newest record of each key; the list holds them in the order of the file, the oldest write first.</summary>
    readonly Dictionary<string, LinkedListNode<DocumentRecord>> m_index = new(StringComparer.Ordinal);

    readonly LinkedList<DocumentRecord> m_records = [];

    SafeFileHandle m_file;
    long m_length;
    int m_deletedCount;
    bool m_isFlushRequested;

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
        m_filePath = filePath;
        m_timeToLive = timeToLive;
        m_maxDocuments = maxDocuments ?? DefaultMaxDocuments;
        Name = Path.GetFileNameWithoutExtension(filePath);
        m_file = OpenFile();
        using var flush = m_flushLock.EnterScope();
        if (!LoadIndex()) Compact();
    }

    public string Name { get; }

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

    public void Clear()
    {
        lock (m_lock)
        {
            SetLength(0);
            m_index.Clear();
            m_records.Clear();
            m_deletedCount = 0;
        }
    }

    public void Dispose()
    {
        using var flush = m_flushLock.EnterScope();
        lock (m_lock) m_file.Dispose();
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
        if (record.Predecessor is { } older) Mark(older, DocumentRecord.Deleted);
        Mark(record.Offset, state);
    }

    void Mark(long offset, byte state)
    {
        RandomAccess.Write(m_file, [state], offset + DocumentRecord.StateOffset);
        KillPoints.Reach();
    }

    void FinishDeleting()
    {
        if (m_index.Count == 0) Clear();
        else RequestFlush();
    }

    /// <summary>One flush covers all writes made until it begins.</summary>
    void RequestFlush()
    {
        if (m_isFlushRequested) return;
        ManagedJobRunner.Run(FlushToDisk, ManagedJobRunner.IO);
        m_isFlushRequested = true;
    }

    void FlushToDisk()
    {
        using var flush = m_flushLock.EnterScope();
        SafeFileHandle file;
        lock (m_lock)
        {
            m_isFlushRequested = false;
            file = m_file;
        }
        try
        {
            RandomAccess.FlushToDisk(file);
        }
        catch (ObjectDisposedException)
        {
            // The database was closed before the flush began.
        }
        catch (IOException exception)
        {
            Log.Exception(new IOException($"Database {Name} can't be flushed to the disk.", exception));
        }
    }
}
