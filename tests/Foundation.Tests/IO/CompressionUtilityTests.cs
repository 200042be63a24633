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
}
