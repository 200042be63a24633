namespace Core.Shop.Data;

/// <summary>Whether a product is listed for players who have removed ads for good.</summary>
public enum NoAdsVisibility
{
    Always = 0,
    HideIfOwned = 1,
    ShowOnlyIfOwned = 2,
}
