using System.Text;
using Engine.Loop;
using Foundation.Unmanaged;

namespace Foundation;

/// <summary>Replaces and sets aside whole files, so that nothing that was once written is lost.</summary>
public static class FileUtility
{
    const int MostDamagedFiles = 9;

    /// <summary>
    /// The path of the new content while it is written. If the program ended before the swap, it is complete and newer than the
    /// file.
    /// </summary>
    public static string TemporaryPathOf(string path) => path + ".tmp";

    /// <summary>The content before the last <see cref="Replace"/>.</summary>
    public static string BackupPathOf(string path) => path + ".bak";

    /// <summary>
    /// Replaces the file atomically: a reader finds the old bytes or the new ones, also after a crash.
    /// The old ones stay beside it as a backup. When the new ones can't be written, the file stays as it was.
    /// </summary>
    public static void Replace(string path, ReadOnlySpan<byte> bytes)
    {
        WriteTemporary(path, bytes);
        TakeTemporary(path, BackupPathOf(path));
    }

    /// <summary>The first half of <see cref="Replace"/>.</summary>
    public static void WriteTemporary(string path, ReadOnlySpan<byte> bytes)
    {
        string temporaryPath = TemporaryPathOf(path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        try
        {
            WriteThrough(temporaryPath, bytes);
        }
        catch
        {
            // On a full disk, half a file only takes more room.
            File.Delete(temporaryPath);
            throw;
        }
    }

    /// <summary>The second half of <see cref="Replace"/>.</summary>
    public static void TakeTemporary(string path, string backupPath)
    {
        string temporaryPath = TemporaryPathOf(path);
        if (File.Exists(path)) File.Replace(temporaryPath, path, backupPath, ignoreMetadataErrors: true);
        else File.Move(temporaryPath, path);
    }

    /// <summary>Writes on a worker thread; at the program's end at once, since nobody would wait for that thread.</summary>
    public static async Promise WriteAllTextAsync(string path, string text, Encoding encoding)
    {
        if (App.ExitToken.IsCancellationRequested) File.WriteAllText(path, text, encoding);
        else await Task.Run(() => File.WriteAllText(path, text, encoding));
    }

    /// <summary>Writes on a worker thread. The text must stay in its place until the promise ends.</summary>
    public static async Promise WriteAllCharsAsync(string path, UnsafeSpan<char> chars) =>
        await Task.Run(() => File.WriteAllText(path, chars.AsSpan(), Encoding.UTF8));

    /// <summary>Copies a file that may be in use, over the other if there is one.</summary>
    public static void Copy(string sourcePath, string destinationPath)
    {
        using var source = OpenShared(sourcePath);
        using var destination = File.Create(destinationPath);
        source.CopyTo(destination);
    }

    /// <summary>Reads the beginning of a file that may be in use.</summary>
    /// <returns>How many bytes there were, at most as many as fit.</returns>
    public static int ReadAllBytes(string path, Span<byte> bytes)
    {
        using var file = OpenShared(path);
        return file.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false);
    }

    /// <inheritdoc cref="ReadAllBytes"/>
    public static int ReadAllChars(string path, Span<char> chars)
    {
        using var reader = new StreamReader(OpenShared(path));
        return reader.ReadBlock(chars);
    }

    /// <summary>Returns once the bytes have reached the disk.</summary>
    public static void WriteThrough(string path, ReadOnlySpan<byte> bytes)
    {
        using var file = File.OpenHandle(path, FileMode.Create, FileAccess.Write);
        RandomAccess.Write(file, bytes, 0);
        RandomAccess.FlushToDisk(file);
    }

    /// <summary>Opens for reading, and lets others read and write the file meanwhile.</summary>
    public static FileStream OpenShared(string path) =>
        new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);

    /// <summary>A free name beside the file for a copy of damaged content; after a few copies the last name is reused.</summary>
    public static string DamagedPathOf(string path)
    {
        for (int number = 1; ; number++)
        {
            string damagedPath = $"{path}.damaged{number}";
            if (number == MostDamagedFiles || !File.Exists(damagedPath)) return damagedPath;
        }
    }
}
