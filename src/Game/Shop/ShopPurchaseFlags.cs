using Engine.Device;

namespace Core.Shop;

/// <summary>Remembers, in the cloud save, the products that can be bought only once.</summary>
public static class ShopPurchaseFlags
{
    const string Prefix = "shop_purchased_";

    public static bool IsPurchased(string? key)
    {
        if (string.IsNullOrEmpty(key)) return false;
        MigrateDeviceFlag(Prefix + key);
        return Config.Get(Prefix + key, false);
    }

    public static void MarkPurchased(string? key)
    {
        if (!string.IsNullOrEmpty(key)) Set(Prefix + key);
    }

    static void Set(string fullKey) => Config.Set(fullKey, true, ConfigFlags.Synced);

    /// <summary>Older versions kept the flag on the device only.</summary>
    static void MigrateDeviceFlag(string fullKey)
    {
        if (!Preferences.Has(fullKey)) return;
        if (Preferences.GetInt(fullKey) == 1 && !Config.Get(fullKey, false)) Set(fullKey);
        Preferences.Delete(fullKey);
        Preferences.Save();
    }
}
