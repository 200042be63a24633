using Engine.Device;
using Foundation;

namespace Desktop.Start;

/// <summary>Where the program finds its content and keeps what belongs to the player.</summary>
public static class Folders
{
    /// <summary>Beside the program when installed, else in the working copy that it was built from.</summary>
    public static string FindContent() => Path.Combine(FindHome(), "content");

    /// <summary>Scenes that show how content is written; only a working copy has them.</summary>
    public static string? FindSamples()
    {
        string samples = Path.Combine(FindHome(), "tests", "Scenes");
        return Directory.Exists(samples) ? samples : null;
    }

    public static string DefaultData() => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        GameProgram.Title);

    /// <summary>
    /// Makes the folder for the player's files if need be, and closes it to the machine's other users. True if files can be written
    /// there.
    /// </summary>
    /// <param name="isChosen">The player has named it: one that holds something already may be shared, and keeps its rights.</param>
    public static bool TryPrepare(string folder, bool isChosen)
    {
        try
        {
            Directory.CreateDirectory(folder);
            if (!isChosen || !Directory.EnumerateFileSystemEntries(folder).Any()) CloseToOthers(folder);
            // Its own name, since another start may be trying the same. Windows removes it even while a virus scanner reads it.
            string probe = Path.Combine(folder, $".write-test-{Guid.NewGuid():N}");
            new FileStream(probe, FileMode.CreateNew, FileAccess.Write, FileShare.Delete, 1, FileOptions.DeleteOnClose).Dispose();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>An empty folder that is removed when the program ends.</summary>
    public static string CreateTemporary()
    {
        var folder = Directory.CreateTempSubdirectory("topple-beach-");
        AppDomain.CurrentDomain.ProcessExit += (_, _) =>
        {
            try { folder.Delete(recursive: true); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Console.Error.WriteLine($"{folder.FullName} could not be removed: {e.Message}");
            }
        };
        return folder.FullName;
    }

    /// <summary>So that a player whose disk has become read-only still finds their game.</summary>
    public static string CopyToTemporary(string folder)
    {
        string copy = CreateTemporary();
        if (!Directory.Exists(folder)) return copy;
        try
        {
            foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
            {
                string target = Path.Combine(copy, Path.GetRelativePath(folder, file));
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                // Not File.Copy, which makes the copy read-only as well.
                File.WriteAllBytes(target, SafeFile.Read(file));
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Not all of {folder} can be read: {e.Message}");
        }

        return copy;
    }

    static void CloseToOthers(string folder)
    {
        if (OperatingSystem.IsWindows()) return; // where the player's folders are closed already
        const UnixFileMode Own = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute;
        try
        {
            File.SetUnixFileMode(folder, File.GetUnixFileMode(folder) & Own);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The player's folder stays open to others: {e.Message}");
        }
    }

    static string FindHome()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder != null; folder = folder.Parent)
        {
            if (Directory.Exists(Path.Combine(folder.FullName, "content", "fonts"))) return folder.FullName;
        }

        throw new StartException(
            $"The game's content is missing: no content folder beside {AppContext.BaseDirectory} or above it.");
    }
}
