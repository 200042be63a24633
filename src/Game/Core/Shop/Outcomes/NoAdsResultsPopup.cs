namespace Core.Shop;

/// <summary>Reveals the removal of ads.</summary>
public sealed class NoAdsResultsPopup : ShopResultsPopup;
