using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;

namespace Core.Gameplay;

/// <summary>
/// Opens a downloaded level pack, a zip inside a Brotli stream, with limits on sizes and entry counts. Runs on a worker thread
/// and touches nothing but the files it is given. A pack is known by the SHA-256 of its file.
/// </summary>
static class PackFile
{
    public const long MaxExpandedBytes = 256 << 20;

    const int ShownHashLength = 8;
    const int MaxEntries = 4096;

    /// <summary>The record that ends a zip, and the longest comment that may follow it.</summary>
    const int EndRecordLength = 22, EndRecordSearchLength = EndRecordLength + ushort.MaxValue;

    const uint EndRecordSignature = 0x06054B50;
    const int EntryCountOffset = 10, CommentLengthOffset = 20;

    /// <summary>As logs and reports show it.</summary>
    public static string ShortHash(string? sha) =>
        string.IsNullOrEmpty(sha) ? "?" : sha[..Math.Min(sha.Length, ShownHashLength)];

    public static bool IsSameHash(string? sha, string? other) => string.Equals(sha, other, StringComparison.OrdinalIgnoreCase);

    public static string HashFile(string path)
    {
        using var file = File.OpenRead(path);
        return Convert.ToHexStringLower(SHA256.HashData(file));
    }

    /// <summary>Decompresses the Brotli stream. False if the output exceeds the size limit.</summary>
    public static bool Unbrotli(string packPath, string zipPath)
    {
        using var pack = new BrotliStream(File.OpenRead(packPath), CompressionMode.Decompress);
        using var zip = File.Create(zipPath);
        long left = MaxExpandedBytes;
        return CompressionUtility.TryCopy(pack, zip, ref left);
    }

    /// <summary>
    /// False for an archive that exceeds the limits or has paths outside the destination. The caller removes partial output.
    /// </summary>
    public static bool ExtractSafe(string zipPath, string destDir)
    {
        using var file = File.OpenRead(zipPath);
        if (!ZipEntryCountSane(file)) return false;
        file.Position = 0;
        using var archive = new ZipArchive(file, ZipArchiveMode.Read);
        return archive.Entries.Count <= MaxEntries && CompressionUtility.TryExtract(archive, destDir, MaxExpandedBytes);
    }

    /// <summary>Checks the entry count in the zip's end record before any entry is read.</summary>
    public static bool ZipEntryCountSane(Stream stream)
    {
        if (stream.Length < EndRecordLength) return false;
        byte[] tail = new byte[Math.Min(stream.Length, EndRecordSearchLength)];
        stream.Position = stream.Length - tail.Length;
        if (stream.ReadAtLeast(tail, tail.Length, throwOnEndOfStream: false) < tail.Length) return false;
        for (int commentLength = 0; commentLength <= tail.Length - EndRecordLength; commentLength++)
        {
            var record = tail.AsSpan(tail.Length - EndRecordLength - commentLength);
            if (BinaryPrimitives.ReadUInt32LittleEndian(record) == EndRecordSignature
                && BinaryPrimitives.ReadUInt16LittleEndian(record[CommentLengthOffset..]) == commentLength)
                return BinaryPrimitives.ReadUInt16LittleEndian(record[EntryCountOffset..]) <= MaxEntries;
        }

        return false;
    }

    /// <summary>A pack names its collections, and each has its levels from 1 on without a gap.</summary>
    public static bool ValidateStructure(string dir)
    {
        string? main = ReadName("main.txt"), master = ReadName("master.txt"), included = ReadName("included.txt");
        if (string.IsNullOrEmpty(included) || string.IsNullOrEmpty(main) || string.IsNullOrEmpty(master)) return false;
        string[] collections = included.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        return collections.Contains(main) && collections.Contains(master) && collections.Distinct().All(HasAllLevels);

        string? ReadName(string name)
        {
            string path = Path.Combine(dir, name);
            return File.Exists(path) ? File.ReadAllText(path).Trim() : null;
        }

        bool HasAllLevels(string collection)
        {
            if (!LevelSource.IsPlainName(collection)) return false;
            string folder = Path.Combine(dir, collection);
            int count = LevelSource.CountLevelsIn(folder);
            return count > 0 && Enumerable.Range(1, count).All(i => File.Exists(Path.Combine(folder, $"{i:00000}.json")));
        }
    }
}
