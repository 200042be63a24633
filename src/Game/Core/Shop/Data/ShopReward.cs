namespace Core.Shop.Data;

/// <summary>One reward of a product or an offer, as it is authored.</summary>
public sealed class ShopReward
{
    [Authored] public GameResourceType Type { get; set; }

    [Authored] public long Amount { get; set; }
}
