using Core.Analytics;
using Core.LiveOps.Traps;

namespace Core.LiveOps.TowerTrap;

/// <summary>The climb since the last look, and the end of a stage.</summary>
public sealed class TowerTrapResolveSequence
    : TrapResolveSequence<TowerTrapEventController, TowerTrapStartSequence>, IMenuLoopUncounted
{
    protected override string QueueKey => TowerTrapEventController.QueueKey;
    protected override ResultsSlot Results => Hub.TowerTrapResults;
    protected override int? OwedCoins => Feature.HasPendingWin ? Feature.RewardAmount : null;

    protected override bool HasSomethingToShow() => Feature.IsResolvePending;

    protected override FeatureScreen OpenScreen()
    {
        Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Sequence, OpenCause.Auto);
        return Hub.TowerTrapUI;
    }

    protected override bool Pay() => Feature.SettleRun();
}
