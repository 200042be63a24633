using Engine.Assets;
using Engine.Objects;

namespace Engine.Content;

/// <summary>The files of one feature: a folder under content/ whose assets share a label.</summary>
public sealed class AssetPack
{
    string[]? m_keys;
    long? m_size;

    /// <summary>The label under which the catalogue lists the pack's assets.</summary>
    [Authored] public string Label { get; private set; } = "";

    [Authored] public string Folder { get; private set; } = "";

    [Authored] public int Version { get; private set; } = 1;

    /// <summary>False if the installation has lost the folder. There is nothing to download it from.</summary>
    public bool IsLocal => Keys.Count > 0;

    /// <summary>Bytes on the disk.</summary>
    public long Size => m_size ??= ContentFiles.List(Folder, "").Sum(static f => new FileInfo(ContentFiles.FullPath(f)).Length);

    /// <summary>One for each file, in order.</summary>
    public IReadOnlyList<string> Keys =>
        m_keys ??= [.. ContentFiles.List(Folder, "").Select(static f => Path.ChangeExtension(f, null))];

    internal static AssetPack Of(string folder) => new() { Label = folder, Folder = folder };
}
