using System.Buffers;
using Microsoft.Win32.SafeHandles;

namespace Foundation;

/// <summary>
/// The file of a <see cref="DocumentDb"/>: appends, marks and reads bytes, and finds its way past damaged ones. Writes don't wait
/// for the disk; a flush follows on a worker thread.
/// </summary>
sealed class DocumentFile(string filePath) : IDisposable
{
    /// <summary>The bytes needed to recognise a record's start: the longest header, plus the value's length prefix.</summary>
    public const int LongestStart = DocumentRecord.FixedLength + DocumentRecord.MaxKeyLength + sizeof(int);

    const int ScanLength = 1 << 16;

    SafeFileHandle m_file = Open(filePath);
    bool m_isFlushRequested;

    public string FilePath => filePath;

    public string Name { get; } = Path.GetFileNameWithoutExtension(filePath);

    public long Length { get; private set; }

    /// <summary>
    /// Held during a flush. Whoever closes or replaces the file takes it before any other lock; otherwise the file would stay
    /// open until the flush ends, and couldn't be reopened or replaced.
    /// </summary>
    public Lock FlushLock { get; } = new();

    /// <summary>Begins at the file's start, with the length that it has on the disk.</summary>
    public void Rewind() => Length = RandomAccess.GetLength(m_file);

    /// <returns>How many bytes there were, at most as many as fit.</returns>
    public int Read(long offset, Span<byte> bytes) => RandomAccess.Read(m_file, bytes, offset);

    public void ReadExactly(long offset, Span<byte> bytes)
    {
        while (bytes.Length > 0)
        {
            int count = Read(offset, bytes);
            if (count == 0) throw new EndOfStreamException($"Unexpected end of {filePath}.");
            bytes = bytes[count..];
            offset += count;
        }
    }

    /// <summary>Half a record would hide every later one from the next start, so a failed write is rolled back.</summary>
    public void Append(ReadOnlySpan<byte> bytes)
    {
        try
        {
            RandomAccess.Write(m_file, bytes, Length);
        }
        catch
        {
            RandomAccess.SetLength(m_file, Length);
            throw;
        }
        Length += bytes.Length;
        RequestFlush();
        KillPoints.Reach();
    }

    /// <summary>Changes the state of the record that begins there.</summary>
    public void Mark(long offset, byte state)
    {
        RandomAccess.Write(m_file, [state], offset + DocumentRecord.StateOffset);
        KillPoints.Reach();
    }

    public void SetLength(long length)
    {
        RandomAccess.SetLength(m_file, length);
        Length = length;
        RequestFlush();
    }

    /// <summary>One flush covers all writes made until it begins.</summary>
    public void RequestFlush()
    {
        if (!Interlocked.Exchange(ref m_isFlushRequested, true)) ManagedJobRunner.Run(FlushToDisk, ManagedJobRunner.IO);
    }

    /// <summary>The start of the next whole record, or the file's end.</summary>
    public long FindRecord(long offset)
    {
        byte[] bytes = ArrayPool<byte>.Shared.Rent(ScanLength + LongestStart);
        for (; offset < Length; offset += ScanLength)
        {
            int count = Read(offset, bytes);
            for (int i = 0; i < Math.Min(count, ScanLength); i++)
            {
                if (!DocumentRecord.StartsAt(bytes.AsSpan(i, count - i), Length - offset - i)) continue;
                ArrayPool<byte>.Shared.Return(bytes);
                return offset + i;
            }
        }
        ArrayPool<byte>.Shared.Return(bytes);
        return Length;
    }

    /// <summary>Goes on with a new file that holds only these records. False on a full disk, say: then all stays as it is.</summary>
    public bool TryReduceTo(IEnumerable<DocumentRecord> records)
    {
        string temporaryPath = filePath + ".defrag.tmp";
        try
        {
            using var reduced = File.OpenHandle(temporaryPath, FileMode.Create, FileAccess.ReadWrite, FileShare.None);
            long end = 0;
            foreach (var record in records)
            {
                Copy(record.Offset, record.Length, reduced, end);
                end += record.Length;
            }
            RandomAccess.FlushToDisk(reduced);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("Failed to defragment the database.", exception));
            File.Delete(temporaryPath);
            return false;
        }

        m_file.Dispose();
        try
        {
            File.Move(temporaryPath, filePath, overwrite: true);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(new IOException("Failed to replace the database with the defragmented file.", exception));
            File.Delete(temporaryPath);
        }
        m_file = Open(filePath);
        return true;
    }

    public void Dispose() => m_file.Dispose();

    static SafeFileHandle Open(string path) =>
        File.OpenHandle(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite);

    void FlushToDisk()
    {
        using var flush = FlushLock.EnterScope();
        Interlocked.Exchange(ref m_isFlushRequested, false);
        try
        {
            RandomAccess.FlushToDisk(m_file);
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
}
