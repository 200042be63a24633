using Engine.Assets;
using Engine.Drawing;

namespace Core.Shop.Data;

/// <summary>The catalogue of built-in products, to which every feature adds files of its own.</summary>
public sealed class ShopManifestAsset : DataAsset
{
    public const string ResourcesPath = "ShopManifest";

    [Authored] List<ShopManifest> m_products = [];

    /// <summary>The rows of all features. Those without a product id are left out.</summary>
    public List<ShopManifestEntry> Entries =>
        field ??= [.. m_products.SelectMany(static file => file.Entries).Where(static row => row.ProductId.Length > 0)];

    /// <summary>Its pictures wait until a card shows them, since the catalogue is read at every start.</summary>
    public static ShopManifestAsset? LoadDefault()
    {
        bool readsAhead = Texture.ReadsAhead;
        Texture.ReadsAhead = false;
        try { return Assets.Find<ShopManifestAsset>(ResourcesPath); }
        finally { Texture.ReadsAhead = readsAhead; }
    }
}
