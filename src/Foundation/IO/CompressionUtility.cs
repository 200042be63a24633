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

    /// <summary>Packs every file of the folder and the folders in it.</summary>
    public static void CompressDirectory(string directory, string outputPath)
    {
        string[] files = Directory.GetFiles(directory, "*", SearchOption.AllDirectories);
        CompressFiles(files.Select(file => (file, Path.GetRelativePath(directory, file))), outputPath);
    }

    /// <summary>Packs files under the given names, also those that the game has open.</summary>
    public static void CompressFiles(IEnumerable<(string Path, string Name)> files, string outputPath)
    {
        using var output = File.Create(outputPath);
        using var archive = new ZipArchive(output, ZipArchiveMode.Create);
        foreach (var (path, name) in files)
        {
            using var source = FileUtility.OpenShared(path);
            using var entry = archive.CreateEntry(name.Replace(Path.DirectorySeparatorChar, '/')).Open();
            source.CopyTo(entry);
        }
    }
}
