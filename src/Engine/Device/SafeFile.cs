namespace Engine.Device;

/// <summary>
/// Files that are written whole. Whenever the program dies and whatever the disk does, a reader finds the old content or the new.
/// </summary>
public static class SafeFile
{
    const int Tries = 5;
    const int PatientTries = 40;
    const int MillisecondsBetweenTries = 50;

    /// <summary>
    /// The path of the new content while it is written. If the program ended before the swap, it is complete and newer than the
    /// file.
    /// </summary>
    public static string TemporaryPathOf(string path) => path + ".tmp";

    /// <summary>Another program, such as a virus scanner, can hold the file for a moment, so this tries for a while.</summary>
    public static byte[] Read(string path) => Try(() => File.ReadAllBytes(path), Tries);

    /// <summary>For reading, and as patiently as <see cref="OpenPatiently"/>.</summary>
    public static FileStream Open(string path) => OpenPatiently(() => File.OpenRead(path));

    /// <summary>Opens what the player can't do without: it waits up to two seconds for whoever holds the file.</summary>
    public static T OpenPatiently<T>(Func<T> open) => Try(open, PatientTries);

    /// <summary>When the new content can't be written, the file stays as it was.</summary>
    /// <param name="isPrivate">Only the player's account may read the file.</param>
    public static void Replace(string path, ReadOnlySpan<byte> bytes, bool isPrivate = false)
    {
        WriteTemporary(path, bytes, isPrivate);
        TakeTemporary(path);
    }

    /// <summary>The first half of <see cref="Replace"/>.</summary>
    public static void WriteTemporary(string path, ReadOnlySpan<byte> bytes, bool isPrivate = false)
    {
        string temporaryPath = TemporaryPathOf(path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        try
        {
            WriteThrough(temporaryPath, bytes, isPrivate);
        }
        catch
        {
            // On a full disk, half a file only takes more room.
            File.Delete(temporaryPath);
            throw;
        }
    }

    /// <summary>The second half of <see cref="Replace"/>.</summary>
    /// <param name="backupPath">Where the old content goes; null drops it.</param>
    public static void TakeTemporary(string path, string? backupPath = null)
    {
        string temporaryPath = TemporaryPathOf(path);
        if (backupPath != null && File.Exists(path)) File.Replace(temporaryPath, path, backupPath, ignoreMetadataErrors: true);
        else File.Move(temporaryPath, path, overwrite: true);
    }

    /// <summary>Writes the file in its place, and returns once the bytes have reached the disk.</summary>
    public static void WriteThrough(string path, ReadOnlySpan<byte> bytes, bool isPrivate = false)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, BufferSize = 0 };
        if (isPrivate)
        {
            // The rights are set as the file is made: whoever opened it before could read what follows.
            File.Delete(path);
            if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        }

        using var file = new FileStream(path, options);
        RandomAccess.Write(file.SafeFileHandle, bytes, 0);
        RandomAccess.FlushToDisk(file.SafeFileHandle);
    }

    static T Try<T>(Func<T> open, int most)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                return open();
            }
            catch (IOException e) when (tries < most && e is not (FileNotFoundException or DirectoryNotFoundException))
            {
                Thread.Sleep(MillisecondsBetweenTries);
            }
        }
    }
}
