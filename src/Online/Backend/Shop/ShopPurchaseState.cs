namespace DorvoBrumo.Backend;

/// <summary>The texts that the storefront and the purchase service keep on the device. A write is on disk at once.</summary>
public static class ShopPurchaseState
{
    /// <summary>What the disk didn't take. It holds until the game ends.</summary>
    static readonly Dictionary<string, string> s_unsaved = [];

    static LocalCache<Row>? s_cache;

    static LocalCache<Row> Cache => s_cache ??= new("shop_purchase_state");

    /// <summary>Older versions kept the texts among the settings; they count until the key is first written here.</summary>
    public static string Read(string key) => s_unsaved.GetValueOrDefault(key)
        ?? (Cache.TryGet(key, out var row) ? row.Json : Config.Get(key, "", ConfigFlags.NoSync)) ?? "";

    /// <returns>False if the disk is full, say: the next start won't know the text.</returns>
    public static bool Write(string key, string json)
    {
        try
        {
            Cache.CreateOrUpdate(key, new Row { Json = json });
            s_unsaved.Remove(key);
            return true;
        }
        catch (IOException exception)
        {
            Log.Warning($"[IAP] '{key}' can't be stored: {exception.Message}");
            s_unsaved[key] = json;
            return false;
        }
    }

    /// <summary>The stored document.</summary>
    public sealed class Row
    {
        public string? Json { get; set; }
    }
}
