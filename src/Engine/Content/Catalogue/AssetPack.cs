using Engine.Objects;

namespace Engine.Content;

/// <summary>The files of one feature: a folder under content/ whose assets share a label.</summary>
public sealed class AssetPack
{
    string[]? m_keys;
    long? m_size;

    /// <summary>The label under which the catalogue lists the pack's assets.</summary>
    [Authored] public string Label { get; init; } = "";

    [Authored] public string Folder { get; private set; } = "";

    [Authored] public int Version { get; private set; } = 1;

    /// <summary>Where a pack that doesn't ship with the game is downloaded from.</summary>
    [Authored] public string Url { get; init; } = "";

    /// <summary>Of a remote pack's download, in hexadecimal digits.</summary>
    [Authored] public string Hash { get; init; } = "";

    /// <summary>Bytes of that download.</summary>
    [Authored] public long DownloadSize { get; init; }

    /// <summary>The paths of a remote pack's assets, which must be known before its files are there.</summary>
    [Authored] public string[] RemoteKeys { get; init; } = [];

    public bool IsRemote => Url.Length > 0;

    /// <summary>The pack ships with the game, and the installation hasn't lost its folder.</summary>
    public bool IsLocal => !IsRemote && Keys.Count > 0;

    /// <summary>Bytes on the disk, or of the download.</summary>
    public long Size => IsRemote
        ? DownloadSize
        : m_size ??= ContentFiles.List(Folder, "").Sum(static f => new FileInfo(ContentFiles.FullPath(f)).Length);

    /// <summary>One for each file, in order.</summary>
    public IReadOnlyList<string> Keys =>
        IsRemote ? RemoteKeys : m_keys ??= [.. ContentFiles.List(Folder, "").Select(static f => Path.ChangeExtension(f, null))];

    internal static AssetPack Of(string folder) => new() { Label = folder, Folder = folder };
}
