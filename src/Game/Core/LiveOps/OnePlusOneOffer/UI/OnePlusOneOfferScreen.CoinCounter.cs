using Core.Shop.Data;
using Core.UI;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>
/// A pack is paid before it is revealed. The menu's counter stands still until then, for the reveal to count it up.
/// </summary>
public sealed partial class OnePlusOneOfferScreen
{
    RewardCoinCollector? m_holdingCollector;

    void HoldCoinCounterFor(IEnumerable<ShopReward> package)
    {
        var collector = RewardCoinCollector.Instance;
        if (collector == null || collector.CoinView == null || collector.CoinView.IsCollectAnimating) return;
        if (!package.Any(static reward => reward.Type == GameResourceType.Coin)) return;
        m_holdingCollector = collector;
        collector.HoldBack(0);
    }

    /// <summary>A reveal that follows takes the hold over, and ends it.</summary>
    void ReleaseCoinCounterUnlessRevealed()
    {
        if (m_holdingCollector != null && !(m_leadsToReveal && Feature.HasPendingReveal)) m_holdingCollector.ReleaseHold();
        m_holdingCollector = null;
    }
}
