using Core.Shop.Data;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>What one video has brought.</summary>
/// <param name="EventId">The day that was credited; null if nothing was.</param>
/// <param name="ClaimedRewards">One list for each of the claimed steps.</param>
public sealed record WatchAndWinOfferAdPayout(
    string? EventId, float Progress01, int AdsWatched, List<int> ClaimedSteps, List<List<ShopReward>> ClaimedRewards)
{
    public static WatchAndWinOfferAdPayout None => new(null, 0, 0, [], []);

    public bool Credited => !string.IsNullOrEmpty(EventId);
}
