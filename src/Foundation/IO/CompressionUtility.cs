using System.IO.Compression;

namespace Foundation;

/// <summary>
/// Gzip for bytes and zip for folders. Whatever is unpacked has a limit: a few bytes can unpack to gigabytes, whatever size they
/// claim.
/// </summary>
public static class CompressionUtility
{
    const int MostUnpackedBytes = 64 << 20;
    const int BufferSize = 81_920;

    public static byte[] Compress(byte[] bytes)
    {
        using var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Optimal)) gzip.Write(bytes);
        return packed.ToArray();
    }

    /// <summary>On a worker thread. The bytes must not change until the promise ends.</summary>
    public static async Promise<byte[]> CompressAsync(byte[] bytes) => await Task.Run(() => Compress(bytes));

    /// <exception cref="InvalidDataException">The bytes are damaged, or unpack to more than the limit.</exception>
    public static byte[] Decompress(byte[] compressedBytes, int maxBytes = MostUnpackedBytes)
    {
        using var gzip = new GZipStream(new MemoryStream(compressedBytes, writable: false), CompressionMode.Decompress);
        using var bytes = new MemoryStream();
        long left = maxBytes;
        return TryCopy(gzip, bytes, ref left)
            ? bytes.ToArray()
            : throw new InvalidDataException($"It unpacks to more than {maxBytes} bytes.");
    }

    /// <summary>False once there is more than the bytes that are left, which are counted down.</summary>
    public static bool TryCopy(Stream from, Stream to, ref long bytesLeft)
    {
        byte[] buffer = new byte[BufferSize];
        while (from.Read(buffer) is > 0 and var count)
        {
            bytesLeft -= count;
            if (bytesLeft < 0) return false;
            to.Write(buffer, 0, count);
        }

        return true;
    }

    /// <summary>
    /// False for an archive that is too large or has paths outside the folder. The caller removes what was unpacked by then.
    /// </summary>
    public static bool TryExtract(ZipArchive archive, string folder, long maxBytes)
    {
        string root = Path.GetFullPath(folder), prefix = root + Path.DirectorySeparatorChar;
        if (archive.Entries.Sum(static entry => (decimal)(ulong)entry.Length) > maxBytes) return false;
        foreach (var entry in archive.Entries)
        {
            if (entry.Name.Length == 0) continue;
            string target = Path.GetFullPath(Path.Combine(root, entry.FullName));
            if (!target.StartsWith(prefix, StringComparison.Ordinal)) return false;
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            using var content = entry.Open();
            using var output = File.Create(target);
            if (!TryCopy(content, output, ref maxBytes)) return false;
        }

        return true;
    }

    /// <summary>Packs every file of the folder and the folders in it, also those that the game has open.</summary>
    public static void CompressDirectory(string directory, string outputPath)
    {
        string[] files = Directory.GetFiles(directory, "*", SearchOption.AllDirectories);
        using var archive = new ZipArchive(File.Create(outputPath), ZipArchiveMode.Create);
        foreach (string file in files)
        {
            using var source = FileUtility.OpenShared(file);
            string name = Path.GetRelativePath(directory, file).Replace(Path.DirectorySeparatorChar, '/');
            using var entry = archive.CreateEntry(name).Open();
            source.CopyTo(entry);
        }
    }
}
