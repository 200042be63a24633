using Engine.Device;
using Engine.Loop;

namespace Engine.Content;

/// <summary>
/// Files under content/, by path with forward slashes and exact capitals. No path leads out of the folder. Samples, tests and
/// downloads can add folders of their own, which are searched after the game's.
/// </summary>
public static class ContentFiles
{
    static readonly List<string> s_moreFolders = [];
    static readonly EnumerationOptions s_exactly = new() { MatchCasing = MatchCasing.CaseSensitive, AttributesToSkip = 0 };

    /// <summary>Called with the path of each file that should be XML and isn't. The log says more.</summary>
    public static Action<string>? OnDamaged { get; set; }

    public static void AddFolder(string folder) => s_moreFolders.Add(Path.GetFullPath(folder));

    /// <summary>Takes back one <see cref="AddFolder"/>. What was loaded from there stays.</summary>
    public static void RemoveFolder(string folder) => s_moreFolders.Remove(Path.GetFullPath(folder));

    /// <summary>A path that leads out of the folder names nothing.</summary>
    public static bool Exists(string path)
    {
        if (App.ContentFolder.Length == 0) return false;
        try { return FullPath(path) is var file && File.Exists(file) && IsSpelledExactly(file); }
        catch (Exception e) when (e is UnauthorizedAccessException or ArgumentException) { return false; }
    }

    /// <summary>There is a file of that path whatever its ending, or a file that may list it, as an atlas does sprites.</summary>
    public static bool ExistsAsAsset(string path)
    {
        int slash = path.LastIndexOf('/');
        string folder = slash > 0 ? path[..slash] : "", name = path[(slash + 1)..];
        if (Exists(path + ".xml") || (folder.Length > 0 && Exists(folder + ".xml"))) return true;
        try
        {
            return name.Length > 0 && Directory.Exists(FullPath(folder))
                && Directory.EnumerateFiles(FullPath(folder))
                    .Any(file => Path.GetFileName(file).StartsWith(name + ".", StringComparison.Ordinal));
        }
        catch (Exception e) when (e is UnauthorizedAccessException or ArgumentException) { return false; }
    }

    public static Stream Open(string path) => SafeFile.Open(FullPath(path));

    public static byte[] ReadBytes(string path) => SafeFile.OpenPatiently(() => File.ReadAllBytes(FullPath(path)));

    public static string ReadText(string path) => SafeFile.OpenPatiently(() => File.ReadAllText(FullPath(path)));

    /// <summary>All files below a folder with an ending such as ".xml", as paths under content/, in ordinal order.</summary>
    public static string[] List(string folder, string ending)
    {
        var files = new SortedSet<string>(StringComparer.Ordinal);
        AddFiles(Path.GetFullPath(App.ContentFolder));
        foreach (string more in s_moreFolders) AddFiles(more);
        return [.. files];

        void AddFiles(string root)
        {
            string full = Within(root, folder);
            if (!Directory.Exists(full)) return;
            foreach (string file in Directory.EnumerateFiles(full, "*" + ending, SearchOption.AllDirectories))
                files.Add(Path.GetRelativePath(root, file).Replace('\\', '/'));
        }
    }

    /// <summary>
    /// The files that fit a pattern, in ordinal order. A star stands for any one folder, or, at the end, for all files below:
    /// "features/*/settings", "features/*/services/*".
    /// </summary>
    public static IEnumerable<string> Match(string pattern, string ending)
    {
        int star = pattern.IndexOf("/*/", StringComparison.Ordinal);
        if (star >= 0) return Folders(pattern[..star]).SelectMany(folder => Match(folder + pattern[(star + 2)..], ending));
        if (pattern.EndsWith("/*", StringComparison.Ordinal)) return List(pattern[..^2], ending);
        return Exists(pattern + ending) ? [pattern + ending] : [];
    }

    /// <summary>The folders directly inside a folder, as paths under content/, in ordinal order.</summary>
    public static string[] Folders(string folder)
    {
        if (App.ContentFolder.Length == 0) return [];
        return [.. s_moreFolders.Prepend(Path.GetFullPath(App.ContentFolder))
            .Select(root => Within(root, folder))
            .Where(Directory.Exists)
            .SelectMany(Directory.EnumerateDirectories)
            .Select(inner => $"{folder}/{Path.GetFileName(inner)}")
            .Distinct()
            .Order(StringComparer.Ordinal)];
    }

    /// <summary>The file lies in the game's own folder, not in one that was added.</summary>
    public static bool IsShipped(string path) => File.Exists(Within(Path.GetFullPath(App.ContentFolder), path));

    /// <summary>The file's place on the disk; if there is no such file, the one it would have among the game's.</summary>
    public static string FullPath(string path)
    {
        string first = Within(Path.GetFullPath(App.ContentFolder), path);
        if (s_moreFolders.Count == 0 || File.Exists(first)) return first;
        foreach (string folder in s_moreFolders)
        {
            string full = Within(folder, path);
            if (File.Exists(full)) return full;
        }

        return first;
    }

    /// <summary>Takes back all added folders. A <see cref="FreshStart"/> keeps them, as it keeps the game's own.</summary>
    public static void Reset() => s_moreFolders.Clear();

    /// <summary>
    /// Windows and macOS find "Settings.xml" under "settings.xml" too. Taken for it, a screen would be read as a list of settings.
    /// </summary>
    static bool IsSpelledExactly(string file) => OperatingSystem.IsLinux()
        || Directory.EnumerateFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file), s_exactly).Any();

    static string Within(string root, string path)
    {
        string full = Path.GetFullPath(Path.Combine(root, path));
        if (full != root && !full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new UnauthorizedAccessException($"\"{path}\" leads out of the content folder.");
        return full;
    }
}
