using Core.Analytics;
using Core.LiveOps.Traps;
using Core.UI;

namespace Core.LiveOps.TowerTrap;

/// <summary>The tower's two flows that show a run; they differ in when they are due.</summary>
public abstract class TowerTrapOutcomeSequence : TrapResolveSequence<TowerTrapEventController, TowerTrapStartSequence>
{
    public override IReadOnlyList<ScreenSlot> Opens => [Hub.TowerTrapUI, Results];

    protected override ResultsSlot Results => Hub.TowerTrapResults;
    protected override int? OwedCoins => Feature.HasPendingWin ? Feature.RewardAmount : null;

    protected override FeatureScreen OpenScreen()
    {
        Hub.ShowTowerTrapUI(TowerTrapScreen.OpenMode.Sequence, OpenCause.Auto);
        return Hub.TowerTrapUI;
    }

    protected override bool Pay() => Feature.SettleRun();
}
