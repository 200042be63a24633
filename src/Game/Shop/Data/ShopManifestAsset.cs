using Engine.Content;
using Engine.Drawing;

namespace Core.Shop.Data;

/// <summary>The catalogue of built-in products, to which every feature adds files of its own.</summary>
public sealed class ShopManifestAsset : DataAsset
{
    public const string ResourcesPath = "ShopManifest";

    static ShopManifestAsset? s_default;

    [Authored] List<ShopManifest> m_products = [];

    /// <summary>The rows of all features. Those without a product id are left out.</summary>
    public List<ShopManifestEntry> Entries =>
        field ??= [.. m_products.SelectMany(static file => file.Entries).Where(static row => row.ProductId.Length > 0)];

    /// <summary>Read at every start, hence without the pictures: each waits until a card shows it.</summary>
    public static ShopManifestAsset? LoadDefault()
    {
        if (s_default != null) return s_default;
        return s_default = Texture.WithoutReadingAhead(static () => Assets.Find<ShopManifestAsset>(ResourcesPath));
    }
}

/// <summary>Rows of the catalogue, in the order in which the shop shows them.</summary>
public sealed class ShopManifest : DataAsset
{
    [Authored] public List<ShopManifestEntry> Entries { get; set; } = [];
}
