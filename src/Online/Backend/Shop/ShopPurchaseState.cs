using Engine.Loop;

namespace DorvoBrumo.Backend;

/// <summary>The texts that the storefront and the purchase service keep on the device. A write is on disk at once.</summary>
public static class ShopPurchaseState
{
    static LocalCache<Row>? s_cache;

    static ShopPurchaseState() => FreshStart.Add(static () => s_cache = null);

    static LocalCache<Row> Cache => s_cache ??= new("shop_purchase_state");

    /// <summary>Older versions kept the texts among the settings; they count until the key is first written here.</summary>
    public static string Read(string key) =>
        (Cache.TryGet(key, out var row) ? row.Json : Config.Get(key, "", ConfigFlags.NoSync)) ?? "";

    public static void Write(string key, string json) => Cache.CreateOrUpdate(key, new Row { Json = json });

    /// <summary>The stored document.</summary>
    public sealed class Row
    {
        public string? Json { get; set; }
    }
}
