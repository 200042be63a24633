using System.Buffers;
using System.Text;
using Engine.Logging;
using Engine.Loop;
using Microsoft.Win32.SafeHandles;
using MongoDB.Bson;
using MongoDB.Bson.IO;
using MongoDB.Bson.Serialization;
using MongoDB.Bson.Serialization.Conventions;
using MongoDB.Bson.Serialization.Serializers;

namespace Foundation;

/// <summary>
/// Objects by key in one file that only grows: a write appends a record, which counts from then on in place of the earlier
/// ones of its key. So a program may be killed at any moment, and even when the power fails no more than the last moment is
/// lost; nobody waits for the disk. The file is compacted when it is opened. Any thread may call.
/// </summary>
public sealed partial class DocumentDb : IDisposable
{
    public const int DefaultMaxDocuments = 1000;

    readonly string m_filePath;
    readonly TimeSpan? m_timeToLive;
    readonly int m_maxDocuments;
    readonly Lock m_lock = new();
    readonly MemoryStream m_writeBuffer = new();

    /// <summary>The newest record of each key; the list holds them in the order of the file, the oldest write first.</summary>
    readonly Dictionary<string, LinkedListNode<DocumentRecord>> m_index = new(StringComparer.Ordinal);

    readonly LinkedList<DocumentRecord> m_records = [];

    SafeFileHandle m_file;
    long m_length;
    int m_deletedCount;
    bool m_isFlushRequested;

    static DocumentDb()
    {
        // Before the encoder sees the first type. Records of a newer version of the game stay readable.
        ConventionRegistry.Register(
            "LocalDatabaseIgnoreExtraElements", new ConventionPack { new IgnoreExtraElementsConvention(true) }, _ => true);
        BsonSerializer.TryRegisterSerializer(new GuidSerializer(GuidRepresentation.Standard));
    }

    /// <param name="filePath">Created when missing.</param>
    /// <param name="timeToLive">How long after its last write a document expires; without one, never.</param>
    /// <param name="maxDocuments">Beyond this number a new document drives out the one written longest ago.</param>
    public DocumentDb(string filePath, TimeSpan? timeToLive = null, int? maxDocuments = null)
    {
        m_filePath = filePath;
        m_timeToLive = timeToLive;
        m_maxDocuments = maxDocuments ?? DefaultMaxDocuments;
        Name = Path.GetFileNameWithoutExtension(filePath);
        m_file = OpenFile();
        if (!LoadIndex()) Compact();
    }

    public string Name { get; }

    /// <summary>Includes expired documents that nobody has asked for since.</summary>
    public int Count
    {
        get
        {
            lock (m_lock) return m_index.Count;
        }
    }

    /// <summary>Records in the file that only wait for the next compaction.</summary>
    public int DeletedCount
    {
        get
        {
            lock (m_lock) return m_deletedCount;
        }
    }

    public static string GenerateId() => Guid.NewGuid().ToString("N");

    /// <summary>True when the key is new.</summary>
    public bool Put<T>(string? key, T document)
    {
        key ??= GenerateId();
        lock (m_lock)
        {
            var record = Append(key, document);
            bool isNew = !Unindex(key);
            m_index[key] = m_records.AddLast(record);
            if (isNew) EvictOldest();
            return isNew;
        }
    }

    /// <summary>False when the document is missing, expired or unreadable; the last leaves a line in the log.</summary>
    public bool TryGet<T>(string key, out T? document)
    {
        document = default;
        lock (m_lock)
        {
            if (!m_index.TryGetValue(key, out var node)) return false;
            if (IsExpired(node.Value))
            {
                Delete(key);
                return false;
            }
            return TryRead(node.Value, out document);
        }
    }

    /// <summary>Doesn't ask whether the document has expired.</summary>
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
        lock (m_lock) m_file.Dispose();
    }

    DocumentRecord Append<T>(string key, T document)
    {
        int keyLength = Encoding.UTF8.GetByteCount(key);
        if (keyLength > DocumentRecord.MaxKeyLength)
            throw new ArgumentException($"Key exceeds the maximum length of {DocumentRecord.MaxKeyLength} bytes.", nameof(key));

        int headerLength = DocumentRecord.FixedLength + keyLength;
        m_writeBuffer.SetLength(headerLength);
        m_writeBuffer.Position = headerLength;
        using (var writer = new BsonBinaryWriter(m_writeBuffer)) BsonSerializer.Serialize(writer, document);

        int valueLength = (int)m_writeBuffer.Length - headerLength;
        if (DocumentRecord.DataLength(keyLength, valueLength) > DocumentRecord.MaxDataLength)
            throw new ArgumentException(
                $"Record exceeds the maximum size of {DocumentRecord.MaxDataLength} bytes.", nameof(document));

        var record = new DocumentRecord(key, m_length, keyLength, Time.UtcNow.UtcTicks, valueLength);
        record.WriteHeader(m_writeBuffer.GetBuffer());
        WriteAtEnd(m_writeBuffer.GetBuffer().AsSpan(0, record.Length));
        return record;
    }

    /// <summary>Half a record would hide every later one from the next start, so a failed write is taken back.</summary>
    void WriteAtEnd(ReadOnlySpan<byte> bytes)
    {
        try
        {
            RandomAccess.Write(m_file, bytes, m_length);
        }
        catch
        {
            RandomAccess.SetLength(m_file, m_length);
            throw;
        }
        m_length += bytes.Length;
        RequestFlush();
    }

    bool TryRead<T>(DocumentRecord record, out T? document)
    {
        byte[] buffer = ArrayPool<byte>.Shared.Rent(record.ValueLength);
        try
        {
            ReadExactly(record.Offset + record.HeaderLength, buffer.AsSpan(0, record.ValueLength));
            using var reader = new BsonBinaryReader(new MemoryStream(buffer, 0, record.ValueLength, writable: false));
            document = BsonSerializer.Deserialize<T>(reader);
            return true;
        }
        catch (Exception exception)
        {
            EngineLog.Exception(new InvalidDataException(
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

    void Forget(DocumentRecord record)
    {
        Unindex(record.Key);
        RandomAccess.Write(m_file, [1], record.Offset + DocumentRecord.DeletedFlagOffset);
    }

    void FinishDeleting()
    {
        if (m_index.Count == 0) Clear();
        else RequestFlush();
    }

    /// <summary>One flush takes all writes along that were made until it begins.</summary>
    void RequestFlush()
    {
        if (m_isFlushRequested) return;
        ManagedJobRunner.Run(FlushToDisk, ManagedJobRunner.IO);
        m_isFlushRequested = true;
    }

    void FlushToDisk()
    {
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
            // The database was closed or compacted meanwhile.
        }
        catch (IOException exception)
        {
            EngineLog.Exception(new IOException($"Database {Name} can't be flushed to the disk.", exception));
        }
    }
}
