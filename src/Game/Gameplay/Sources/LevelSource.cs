using Engine.Content;
using Engine.Device;

namespace Core.Gameplay;

/// <summary>
/// Where the texts of the levels come from: the game's own content, or the folder of a level pack. Texts are asked for by
/// paths such as "Levels/main" and "Levels/beach/00012".
/// </summary>
public static class LevelSource
{
    const string Prefix = "Levels/";
    const string ContentFolder = "levels";

    /// <summary>Size limit of a level file.</summary>
    const long MaxBytes = 8 << 20;

    static string? s_root;
    static bool s_resolved;

    /// <summary>The folder of the pack in use; null for the levels that ship with the game.</summary>
    public static string? Root
    {
        get
        {
            if (s_resolved) return s_root;
            s_resolved = true;
            return s_root = RemoteLevels.ResolveDiskRoot();
        }
    }

    public static bool IsRemote => Root != null;

    public static string Describe() =>
        (IsRemote ? "remote" : "built-in") + (RemoteLevels.UpdatePending() ? " (update pending)" : "");

    /// <summary>Reads everything from a pack's folder from now on, or from the game's own content.</summary>
    public static void Adopt(string? root)
    {
        (s_root, s_resolved) = (root, true);
        LevelLoaderService.ClearCache();
        LevelCollectionService.ClearCache();
    }

    public static void ForceResources() => Adopt(null);

    public static string? LoadText(string resourcePath)
    {
        string path = resourcePath.StartsWith(Prefix, StringComparison.Ordinal) ? resourcePath[Prefix.Length..] : resourcePath;
        path += path.Contains('/') ? ".json" : ".txt";
        if (!IsPlainPath(path)) return null;
        string file = Root != null ? Path.Combine(Root, path) : ContentFiles.FullPath($"{ContentFolder}/{path}");
        try
        {
            if (!File.Exists(file)) return null;
            if (new FileInfo(file).Length <= MaxBytes) return SafeFile.OpenPatiently(() => File.ReadAllText(file));
            Log.Error($"[LevelSource] {resourcePath} is refused: it is larger than {MaxBytes} bytes.");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[LevelSource] {resourcePath} can't be read: {e.Message}");
        }

        return null;
    }

    /// <summary>Files whose name is no number aren't levels.</summary>
    public static int CountLevels(string collection)
    {
        if (!IsPlainName(collection)) return 0;
        return Root != null
            ? CountLevelsIn(Path.Combine(Root, collection))
            : ContentFiles.List($"{ContentFolder}/{collection}", ".json").Count(IsLevel);
    }

    /// <summary>Collection names become folder names, so untrusted ones must not contain path syntax.</summary>
    internal static bool IsPlainName(string name) =>
        name.Length is > 0 and <= 100 && name is not ("." or "..")
        && name.AsSpan().IndexOfAny("/\\:") < 0 && !name.Any(char.IsControl);

    internal static int CountLevelsIn(string folder) =>
        Directory.Exists(folder) ? Directory.EnumerateFiles(folder, "*.json").Count(IsLevel) : 0;

    static bool IsLevel(string file) => int.TryParse(Path.GetFileNameWithoutExtension(file), out _);

    static bool IsPlainPath(string path) => path.Split('/').All(IsPlainName);
}
