using Core.Analytics;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>Shows the hops and the outcome that a run still owes the player, and pays a win.</summary>
public sealed class TowerTrapResolveSequence : FeatureSequence<TowerTrapEventController>, IMenuLoopUncounted
{
    protected override bool HasSomethingToShow() => Feature.IsResolvePending;

    protected override async Promise RunAsync()
    {
        try
        {
            Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Sequence, OpenCause.Auto);
            await WaitWhileShownAsync(Hub.TowerTrapUI);
            if (Feature.HasPendingWin) await PayStageAsync();
        }
        finally
        {
            Feature.Tick();
            if (!LiveOpsSessionPhase.TakePlayerResolve(TowerTrapEventController.QueueKey) && !LiveOpsSessionPhase.IsInitial
                && MenuFlows.CanRun<TowerTrapStartSequence>()) MenuFlows.EnqueueFollowUp<TowerTrapStartSequence>();
        }
    }

    static async Promise PayStageAsync()
    {
        int coins = Feature.RewardAmount;
        Hub.TowerTrapResults.Show([new Reward(GameResourceType.Coin, coins)], onClaim: null, onClosed: null);
        var collector = Feature.SettleRun() && coins > 0 ? RewardCoinCollector.Instance : null;
        if (collector != null) collector.HoldBack(coins);
        await WaitWhileShownAsync(Hub.TowerTrapResults);
        if (collector != null && !collector.IsPlaying && collector.CoinView != null) collector.CoinView.EndCollectAnimation();
    }
}
