using System.Buffers;
using Microsoft.Win32.SafeHandles;

namespace Foundation;

/// <summary>Opening a file, also a damaged one, and compacting it.</summary>
public sealed partial class DocumentDb
{
    const int ScanLength = 1 << 16;

    /// <summary>The bytes needed to recognise a record's start: the longest header, plus the value's length prefix.</summary>
    const int LongestStart = DocumentRecord.FixedLength + DocumentRecord.MaxKeyLength + sizeof(int);

    /// <summary>Compacts the database: writes the live documents to a new file, in order, and switches to it.</summary>
    public void Defragment()
    {
        using var flush = m_flushLock.EnterScope();
        lock (m_lock)
        {
            if (m_deletedCount > 0) Compact();
        }
    }

    /// <summary>The maintenance that runs after a database has been opened.</summary>
    public void TruncateAndDefragment()
    {
        using var flush = m_flushLock.EnterScope();
        lock (m_lock)
        {
            Truncate();
            int deleted = m_deletedCount;
            Defragment();
            if (deleted > 0) Log.Message($"[DB] {Name}: {Count} docs, {deleted} truncated");
        }
    }

    SafeFileHandle OpenFile() =>
        File.OpenHandle(m_filePath, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite);

    /// <summary>False when there are damaged bytes between the records that can be dropped.</summary>
    bool LoadIndex()
    {
        m_index.Clear();
        m_records.Clear();
        m_deletedCount = 0;
        m_length = RandomAccess.GetLength(m_file);

        byte[] start = ArrayPool<byte>.Shared.Rent(LongestStart);
        bool isWhole = true;
        for (long offset = 0; offset < m_length;)
        {
            int count = RandomAccess.Read(m_file, start.AsSpan(0, LongestStart), offset);
            try
            {
                var record = DocumentRecord.Read(start.AsSpan(0, count), offset, m_length - offset, out bool isDeleted);
                // A record supersedes earlier ones with its key, even if it is marked as deleted.
                if (m_index.TryGetValue(record.Key, out var earlier)) record = record with { Predecessor = earlier.Value.Offset };
                Unindex(record.Key);
                if (isDeleted) m_deletedCount++;
                else m_index[record.Key] = m_records.AddLast(record);
                offset = record.End;
            }
            catch (InvalidDataException exception)
            {
                isWhole &= SkipDamage(start.AsSpan(0, count), ref offset, exception);
            }
        }
        ArrayPool<byte>.Shared.Return(start);
        return isWhole;
    }

    /// <summary>
    /// Moves the offset on to the next whole record, or to the end, where the damage is cut off. False when the skipped bytes
    /// remain and can be dropped.
    /// </summary>
    bool SkipDamage(ReadOnlySpan<byte> start, ref long offset, InvalidDataException damage)
    {
        long begin = offset;
        offset = FindRecord(begin + 1);
        Log.Error(
            $"Error loading index from {m_filePath}: {damage.Message}. {offset - begin} bytes at {begin} are skipped, "
            + $"{m_index.Count} documents before them are intact.");
        bool isAtEnd = offset == m_length;
        bool isCutShort = isAtEnd && DocumentRecord.IsCutShort(start, m_length - begin);
        if (!isCutShort && !TryKeepDamaged(begin, offset - begin)) return true;
        if (isAtEnd) SetLength(begin);
        return isAtEnd;
    }

    /// <summary>
    /// Copies damaged bytes to a file of their own. False on a full disk, say: then they stay where they are, and harm nobody.
    /// </summary>
    bool TryKeepDamaged(long offset, long length)
    {
        string damagedPath = FileUtility.DamagedPathOf(m_filePath);
        try
        {
            using var copy = File.OpenHandle(damagedPath, FileMode.Create, FileAccess.Write);
            Copy(offset, length, copy, 0);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            if (File.Exists(damagedPath)) File.Delete(damagedPath);
            Log.Warning($"Damaged bytes of {Name} can't be kept as {Path.GetFileName(damagedPath)}: {exception.Message}");
            return false;
        }
    }

    long FindRecord(long offset)
    {
        byte[] bytes = ArrayPool<byte>.Shared.Rent(ScanLength + LongestStart);
        for (; offset < m_length; offset += ScanLength)
        {
            int count = RandomAccess.Read(m_file, bytes, offset);
            for (int i = 0; i < Math.Min(count, ScanLength); i++)
            {
                if (!DocumentRecord.StartsAt(bytes.AsSpan(i, count - i), m_length - offset - i)) continue;
                ArrayPool<byte>.Shared.Return(bytes);
                return offset + i;
            }
        }
        ArrayPool<byte>.Shared.Return(bytes);
        return m_length;
    }

    void Compact()
    {
        string temporaryPath = m_filePath + ".defrag.tmp";
        try
        {
            using var compacted = File.OpenHandle(temporaryPath, FileMode.Create, FileAccess.ReadWrite, FileShare.None);
            long end = 0;
            foreach (var record in m_records)
            {
                Copy(record.Offset, record.Length, compacted, end);
                end += record.Length;
            }
            RandomAccess.FlushToDisk(compacted);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("Failed to defragment the database.", exception));
            File.Delete(temporaryPath);
            return;
        }

        m_file.Dispose();
        try
        {
            File.Move(temporaryPath, m_filePath, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("Failed to replace the database with the defragmented file.", exception));
            File.Delete(temporaryPath);
        }
        m_file = OpenFile();
        LoadIndex();
    }

    void Copy(long offset, long length, SafeFileHandle target, long targetOffset)
    {
        byte[] buffer = ArrayPool<byte>.Shared.Rent((int)Math.Min(length, ScanLength));
        while (length > 0)
        {
            int count = (int)Math.Min(length, buffer.Length);
            ReadExactly(offset, buffer.AsSpan(0, count));
            RandomAccess.Write(target, buffer.AsSpan(0, count), targetOffset);
            (offset, targetOffset, length) = (offset + count, targetOffset + count, length - count);
        }
        ArrayPool<byte>.Shared.Return(buffer);
    }

    void ReadExactly(long offset, Span<byte> bytes)
    {
        while (bytes.Length > 0)
        {
            int count = RandomAccess.Read(m_file, bytes, offset);
            if (count == 0) throw new EndOfStreamException($"Unexpected end of {m_filePath}.");
            bytes = bytes[count..];
            offset += count;
        }
    }

    void SetLength(long length)
    {
        RandomAccess.SetLength(m_file, length);
        m_length = length;
        RequestFlush();
    }
}
