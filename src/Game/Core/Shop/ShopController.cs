namespace Core.Shop;

/// <summary>The shop's screen. There is none yet.</summary>
public static class ShopController
{
    /// <summary>The key of the offers that the shop will show: the server's, or those that ship with the game.</summary>
    public static string StorefrontToRender() => "manifest";
}
