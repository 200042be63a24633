using System.IO.Compression;

namespace Foundation.Tests;

public class CompressionUtilityTests : StorageTest
{
    [Theory]
    [InlineData(0)]
    [InlineData(100_000)]
    public void Compressed_bytes_come_back(int length)
    {
        var bytes = new byte[length];
        new Random(1).NextBytes(bytes.AsSpan(0, length / 2));

        Assert.Equal(bytes, CompressionUtility.Decompress(CompressionUtility.Compress(bytes)));
    }

    [Fact]
    public void What_unpacks_to_more_than_its_limit_is_refused()
    {
        byte[] packed = CompressionUtility.Compress(new byte[100_000]);
        Assert.Equal(100_000, CompressionUtility.Decompress(packed, 100_000).Length);
        Assert.Throws<InvalidDataException>(() => CompressionUtility.Decompress(packed, 99_999));
    }

    [Theory]
    [InlineData("a/b.txt", 10, true)]
    [InlineData("a/b.txt", 9, false)]
    [InlineData("../b.txt", 10, false)]
    public void An_archive_unpacks_within_its_limit_and_folder(string name, int limit, bool isFine)
    {
        using var archive = new ZipArchive(new MemoryStream(ZipOf(name, "ten bytes.")));
        Assert.Equal(isFine, CompressionUtility.TryExtract(archive, PathOf("out"), limit));
        Assert.Equal(isFine, File.Exists(PathOf("out/" + name)));
    }

    [Fact]
    public void A_folder_is_packed_with_files_that_are_still_open()
    {
        Directory.CreateDirectory(PathOf("in/sub"));
        File.WriteAllText(PathOf("in/a.txt"), "a");
        using var open = new FileStream(PathOf("in/sub/b.txt"), FileMode.Create, FileAccess.ReadWrite, FileShare.ReadWrite);
        open.Write("b"u8);
        open.Flush();

        CompressionUtility.CompressDirectory(PathOf("in"), PathOf("out.zip"));

        using var archive = ZipFile.OpenRead(PathOf("out.zip"));
        Assert.Equal(["a.txt", "sub/b.txt"], archive.Entries.Select(entry => entry.FullName).Order());
    }

    static byte[] ZipOf(string name, string text)
    {
        using var bytes = new MemoryStream();
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create))
        {
            using var entry = new StreamWriter(archive.CreateEntry(name).Open());
            entry.Write(text);
        }

        return bytes.ToArray();
    }
}
