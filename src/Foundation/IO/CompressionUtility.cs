using System.IO.Compression;

namespace Foundation;

/// <summary>Gzip for bytes and zip for folders.</summary>
public static class CompressionUtility
{
    public static byte[] Compress(byte[] bytes)
    {
        using var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Optimal)) gzip.Write(bytes);
        return packed.ToArray();
    }

    /// <summary>On a worker thread. The bytes must not change until the promise ends.</summary>
    public static async Promise<byte[]> CompressAsync(byte[] bytes) => await Task.Run(() => Compress(bytes));

    public static byte[] Decompress(byte[] compressedBytes)
    {
        using var gzip = new GZipStream(new MemoryStream(compressedBytes, writable: false), CompressionMode.Decompress);
        using var bytes = new MemoryStream();
        gzip.CopyTo(bytes);
        return bytes.ToArray();
    }

    /// <summary>Packs every file of the folder and the folders in it, also those that the game has open.</summary>
    public static void CompressDirectory(string directory, string outputPath)
    {
        var files = Directory.GetFiles(directory, "*", SearchOption.AllDirectories);
        using var output = File.Create(outputPath);
        using var archive = new ZipArchive(output, ZipArchiveMode.Create);
        foreach (string file in files)
        {
            string name = Path.GetRelativePath(directory, file).Replace(Path.DirectorySeparatorChar, '/');
            using var source = FileUtility.OpenShared(file);
            using var entry = archive.CreateEntry(name).Open();
            source.CopyTo(entry);
        }
    }
}
