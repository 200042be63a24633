using Core.Economy;
using Core.Shop.Data;

namespace Core.Shop;

/// <summary>One reward of a level-end offer, under the server's name for it.</summary>
public sealed record EgoRewardDto(string Id, long Amount)
{
    /// <summary>False for unknown and empty rewards, and for ad removal, which is never part of such an offer.</summary>
    public bool TryResolve(out GameResourceType type)
    {
        if (Amount > 0 && ShopProductRegistrar.TryGetResourceType(Id, out type) && !RewardTypes.IsAdRemoval(type)) return true;
        type = GameResourceType.Coin;
        return false;
    }
}
