using Core.Gameplay;

namespace Core.Shop;

/// <summary>The shop's screen.</summary>
public sealed class ShopController : Component
{
    public ShopOpenSource OpenSource { get; private set; }

    /// <summary>Offers don't count as seen while a swipe may still turn back.</summary>
    public bool AreImpressionsDeferred { get; private set; }

    /// <summary>The key of the offers that the shop will show: the server's, or those that ship with the game.</summary>
    public static string StorefrontToRender() => "manifest";

    public void SetOpenSource(ShopOpenSource source) => OpenSource = source;

    public void DeferImpressions() => AreImpressionsDeferred = true;

    public void CommitOpening() => AreImpressionsDeferred = false;
}
