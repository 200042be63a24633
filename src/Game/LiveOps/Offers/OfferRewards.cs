using Core.Economy;
using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps;

/// <summary>What the player sees of an offer's package.</summary>
public static class OfferRewards
{
    /// <summary>Filters out timed ad removal, which is worthless to a player who has removed them permanently.</summary>
    public static List<Reward> WorthShowing(IEnumerable<Reward> rewards) =>
    [
        .. rewards.Where(static reward =>
            reward.Type != GameResourceType.TimedNoAds || !PurchaseFlowController.OwnsPermanentAdRemoval()),
    ];
}
