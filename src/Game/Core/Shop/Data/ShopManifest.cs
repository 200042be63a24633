namespace Core.Shop.Data;

/// <summary>Rows of the catalogue, in the order in which the shop shows them.</summary>
public sealed class ShopManifest : DataAsset
{
    [Authored] public List<ShopManifestEntry> Entries { get; set; } = [];
}
