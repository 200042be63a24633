using System.Text;
using Engine.Device;
using Engine.Loop;
using Foundation.Unmanaged;

namespace Foundation;

/// <summary>Reads, copies and sets aside whole files. What must never be lost is written with <see cref="SafeFile"/>.</summary>
public static class FileUtility
{
    const int MostDamagedFiles = 9;

    /// <summary>The content before the last save.</summary>
    public static string BackupPathOf(string path) => path + ".bak";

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
