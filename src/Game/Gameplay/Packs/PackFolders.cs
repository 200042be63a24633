namespace Core.Gameplay;

/// <summary>
/// The folders of level packs. A folder is a pack only while it holds its marker file, which is written last and deleted first.
/// </summary>
static class PackFolders
{
    /// <summary>Holds the pack's hash.</summary>
    public const string CommittedFile = ".committed";

    /// <summary>Holds the packs, and downloads that aren't finished.</summary>
    public static string Root => Path.Combine(ApplicationUtility.PersistentDataPath, "levels");

    /// <summary>Downloaded and checked, but not in use yet.</summary>
    public static string Staged => Path.Combine(Root, "staged");

    /// <summary>In use.</summary>
    public static string Current => Path.Combine(Root, "current");

    public static bool HasPack => IsCommitted(Staged) || IsCommitted(Current);

    public static bool IsCommitted(string? packDir) =>
        !string.IsNullOrEmpty(packDir) && File.Exists(Path.Combine(packDir, CommittedFile));

    public static string? ShaOf(string? packDir)
    {
        if (string.IsNullOrEmpty(packDir)) return null;
        try { return File.ReadAllText(Path.Combine(packDir, CommittedFile)).Trim(); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
    }

    /// <summary>
    /// Deletes a folder or a file, ignoring failures. The marker goes first, so that a half-deleted folder never counts as a
    /// pack.
    /// </summary>
    public static void TryDelete(string path)
    {
        try
        {
            if (Directory.Exists(path))
            {
                foreach (string mark in Directory.GetFiles(path, CommittedFile, SearchOption.AllDirectories)) File.Delete(mark);
                Directory.Delete(path, recursive: true);
            }
            else if (File.Exists(path)) File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // Its users check whether the pack still exists.
        }
    }

    /// <summary>Removes what interrupted downloads left.</summary>
    public static void SweepOrphans()
    {
        if (!Directory.Exists(Root)) return;
        foreach (string folder in Directory.GetDirectories(Root))
        {
            if (folder != Current && folder != Staged) TryDelete(folder);
        }

        foreach (string file in Directory.GetFiles(Root)) TryDelete(file);
    }
}
