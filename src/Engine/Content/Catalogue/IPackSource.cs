namespace Engine.Content;

/// <summary>Where the <see cref="Catalogue"/> gets the packs that don't ship with the game.</summary>
public interface IPackSource
{
    /// <summary>The version that the catalogue names is on the disk.</summary>
    bool IsDownloaded(AssetPack pack);

    /// <summary>Begins to make the pack's files readable, by a download if need be.</summary>
    IPackRequest Open(AssetPack pack);
}
