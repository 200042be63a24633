/*
 * Holds a key, an asset reference and a load flag as plain data; Reference is null until it is
 * assigned.
 */
using Engine.Content;
using Engine.Objects;

namespace Foundation;

/// <summary>An asset of the <see cref="AssetResolverService"/>.</summary>
public sealed class AssetResolverEntry
{
    [Authored] public string Key { get; set; } = "";

    [Authored] public AssetReference<EngineObject> Reference { get; set; } = null!;

    [Authored] public bool LoadOnStart { get; set; }
}
