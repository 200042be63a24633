using Engine.Loop;

namespace Engine.Assets;

/// <summary>Files under content/, by path with forward slashes. No path leads out of the folder.</summary>
public static class ContentFiles
{
    public static bool Exists(string path) => File.Exists(FullPath(path));

    /// <summary>There is a file of that path whatever its ending, or a file that may list it, as an atlas lists its sprites.</summary>
    public static bool ExistsAsAsset(string path)
    {
        string full = FullPath(path), folder = Path.GetDirectoryName(full)!;
        return (Directory.Exists(folder) && Directory.EnumerateFiles(folder, Path.GetFileName(full) + ".*").Any()) || File.Exists(folder + ".xml");
    }

    public static Stream Open(string path) => File.OpenRead(FullPath(path));

    public static byte[] ReadBytes(string path) => File.ReadAllBytes(FullPath(path));

    public static string ReadText(string path) => File.ReadAllText(FullPath(path));

    /// <summary>All files below a folder with an ending such as ".xml", as paths under content/, in ordinal order.</summary>
    public static string[] List(string folder, string ending)
    {
        string full = FullPath(folder);
        if (!Directory.Exists(full)) return [];
        string[] files = Directory.GetFiles(full, "*" + ending, SearchOption.AllDirectories);
        for (int i = 0; i < files.Length; i++) files[i] = Path.GetRelativePath(App.ContentFolder, files[i]).Replace('\\', '/');
        Array.Sort(files, StringComparer.Ordinal);
        return files;
    }

    public static string FullPath(string path)
    {
        string root = Path.GetFullPath(App.ContentFolder);
        string full = Path.GetFullPath(Path.Combine(root, path));
        if (full != root && !full.StartsWith(root + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new UnauthorizedAccessException($"\"{path}\" leads out of the content folder.");
        return full;
    }
}
