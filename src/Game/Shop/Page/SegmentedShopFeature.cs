/// <summary>The server decides what the shop shows.</summary>
public static class SegmentedShopFeature
{
    public static bool Enabled => Config.Get("segmented_shop_enabled", false);
}
