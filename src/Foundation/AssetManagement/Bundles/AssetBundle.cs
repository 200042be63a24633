using Engine.Content;

namespace Foundation;

/// <summary>A bundle in use: its assets load by their keys. The requester releases it with its provider.</summary>
public sealed class AssetBundle
{
    readonly string? m_folder;

    /// <summary>A bundle that ships with the game.</summary>
    internal AssetBundle(IReadOnlyList<string> keys) => Keys = keys;

    /// <summary>A bundle from the cache. The files that ship with the game take precedence over its files.</summary>
    internal AssetBundle(string folder)
    {
        m_folder = folder;
        Keys = [.. Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(KeyOf).Order(StringComparer.Ordinal)];
        ContentFiles.AddFolder(folder);

        string KeyOf(string file) => Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
    }

    public IReadOnlyList<string> Keys { get; }

    internal void Unload()
    {
        if (m_folder != null) ContentFiles.RemoveFolder(m_folder);
    }
}
