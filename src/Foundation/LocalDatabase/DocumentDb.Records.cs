using System.Buffers;
using System.Diagnostics.CodeAnalysis;
using System.Text;
using Engine.Loop;
using MongoDB.Bson.IO;
using MongoDB.Bson.Serialization;

namespace Foundation;

/// <summary>Reading and writing values: objects as BSON documents, or raw bytes.</summary>
public sealed partial class DocumentDb
{
    readonly MemoryStream m_writeBuffer = new();

    /// <summary>True when the key is new.</summary>
    public bool Put<T>(string? key, T document)
    {
        key ??= GenerateId();
        lock (m_lock)
        {
            int headerLength = BeginRecord(key);
            using (var writer = new BsonBinaryWriter(m_writeBuffer)) BsonSerializer.Serialize(writer, document);
            return EndRecord(key, headerLength, Time.UtcNow);
        }
    }

    /// <inheritdoc cref="Put{T}"/>
    public bool PutBytes(string? key, ReadOnlySpan<byte> value, DateTimeOffset? lastModified = null)
    {
        key ??= GenerateId();
        lock (m_lock)
        {
            int headerLength = BeginRecord(key);
            m_writeBuffer.Write(value);
            return EndRecord(key, headerLength, lastModified ?? Time.UtcNow);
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

    /// <summary>Null when the key is missing or expired.</summary>
    public byte[]? GetBytes(string key)
    {
        lock (m_lock)
        {
            if (!TryFind(key, out var record)) return null;
            byte[] value = new byte[record.ValueLength];
            ReadExactly(record.Offset + record.HeaderLength, value);
            return value;
        }
    }

    /// <summary>Starts a record, and leaves the buffer positioned at its value.</summary>
    int BeginRecord(string key)
    {
        int keyLength = Encoding.UTF8.GetByteCount(key);
        if (keyLength > DocumentRecord.MaxKeyLength)
            throw new ArgumentException($"Key exceeds the maximum length of {DocumentRecord.MaxKeyLength} bytes.", nameof(key));

        int headerLength = DocumentRecord.FixedLength + keyLength;
        m_writeBuffer.SetLength(headerLength);
        m_writeBuffer.Position = headerLength;
        return headerLength;
    }

    bool EndRecord(string key, int headerLength, DateTimeOffset lastModified)
    {
        int keyLength = headerLength - DocumentRecord.FixedLength;
        int valueLength = (int)m_writeBuffer.Length - headerLength;
        if (DocumentRecord.DataLength(keyLength, valueLength) > DocumentRecord.MaxDataLength)
            throw new ArgumentException($"Record {key} exceeds the maximum size of {DocumentRecord.MaxDataLength} bytes.");

        bool isNew = !m_index.TryGetValue(key, out var replaced);
        var record = new DocumentRecord(key, m_length, keyLength, lastModified.UtcTicks, valueLength)
        {
            Predecessor = replaced?.Value.Offset,
        };
        record.WriteHeader(m_writeBuffer.GetBuffer());
        WriteAtEnd(m_writeBuffer.GetBuffer().AsSpan(0, record.Length));

        // Marked after the append: a kill in between leaves two records, of which the later one counts.
        if (replaced != null) Forget(replaced.Value, DocumentRecord.Replaced);
        m_index[key] = m_records.AddLast(record);
        if (isNew) EvictOldest();
        return isNew;
    }

    /// <summary>Half a record would hide every later one from the next start, so a failed write is rolled back.</summary>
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
        KillPoints.Reach();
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
            ReadExactly(record.Offset + record.HeaderLength, buffer.AsSpan(0, record.ValueLength));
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
}
